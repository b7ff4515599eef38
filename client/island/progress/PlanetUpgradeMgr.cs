namespace Tidewarden.Client;

/// <summary>The event that rewards finishing an island.</summary>
public sealed class PlanetUpgradeMgr : ComponentSingleton<PlanetUpgradeMgr>;
