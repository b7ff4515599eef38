namespace Tidewarden.Client;

/// <summary>The wheel of destiny.</summary>
public sealed class WheelDestinyMgr : ComponentSingleton<WheelDestinyMgr>;
