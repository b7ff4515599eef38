namespace Tidewarden.Client;

/// <summary>The switch of swipes and drags on the scene: whoever answers them does so only while this is enabled.</summary>
public sealed class TouchGestures : Component;
