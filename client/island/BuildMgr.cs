namespace Tidewarden.Client;

/// <summary>Upgrades and repairs of the player's buildings.</summary>
public sealed class BuildMgr : ComponentSingleton<BuildMgr>;
