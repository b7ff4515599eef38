namespace Tidewarden.Client;

/// <summary>The wheel's manager.</summary>
public sealed class WheelMgr : ComponentSingleton<WheelMgr>;
