namespace Tidewarden.Client;

/// <summary>Moves the wheel back on a screen that is at least twice as high as wide, where its handles would be cut off.</summary>
public sealed class WheelAdaptive : Component
{
    [Bound] private Vector3 _localPositionOnDesignResolution = Vector3.Zero;
    [Bound] private Vector3 _localPositionOnLongScreen = new(0, 0.07f, 0.7f);

    public void Adaptive() => Adaptive(Screen.Size);

    internal void Adaptive(Vector2 screen) =>
        Node.LocalPosition = screen.Y / screen.X >= 2 ? _localPositionOnLongScreen : _localPositionOnDesignResolution;

    protected override void Awake() => Adaptive();
}
