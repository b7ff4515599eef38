namespace Tidewarden.Client;

/// <summary>The skins that the player owns and wears.</summary>
public sealed class SkinSystemMgr : ComponentSingleton<SkinSystemMgr>;
