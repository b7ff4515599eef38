namespace Tidewarden.Client;

/// <summary>Events played on the wheel.</summary>
public sealed class WheelEventMgr : ComponentSingleton<WheelEventMgr>;
