namespace Tidewarden.Client;

/// <summary>The seal that can be put on a wheel.</summary>
public sealed class WheelSealMgr : ComponentSingleton<WheelSealMgr>;
