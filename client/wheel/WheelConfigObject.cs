namespace Tidewarden.Client;

/// <summary>The wheel's tables.</summary>
public sealed class WheelConfigObject;
