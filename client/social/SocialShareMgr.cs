namespace Tidewarden.Client;

/// <summary>Sharing moments of the game.</summary>
public sealed class SocialShareMgr : ComponentSingleton<SocialShareMgr>;
