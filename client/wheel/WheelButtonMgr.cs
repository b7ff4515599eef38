namespace Tidewarden.Client;

/// <summary>The spin button's state: pressed, held, playing by itself.</summary>
public sealed class WheelButtonMgr : ComponentSingleton<WheelButtonMgr>;
