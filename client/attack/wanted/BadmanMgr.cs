namespace Tidewarden.Client;

/// <summary>Those who attacked the player most.</summary>
public sealed class BadmanMgr : ComponentSingleton<BadmanMgr>;
