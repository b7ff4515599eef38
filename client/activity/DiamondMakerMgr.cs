namespace Tidewarden.Client;

/// <summary>The diamond maker.</summary>
public sealed class DiamondMakerMgr : ComponentSingleton<DiamondMakerMgr>;
