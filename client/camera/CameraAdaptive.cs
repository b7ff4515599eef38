namespace Tidewarden.Client;

/// <summary>On a screen that is taller than the layout, widens a camera's view so that it sees as much from side to side.</summary>
public sealed class CameraAdaptive : Component
{
    /// <summary>The widest field of view that it sets.</summary>
    [Bound] private float _threshold = 179;

    internal float Fit(float fieldOfView, Vector2 screen, Vector2 reference)
    {
        float taller = screen.Y * reference.X / (screen.X * reference.Y);
        if (taller <= 1) return fieldOfView;
        float half = MathF.Atan(taller * MathF.Tan(float.DegreesToRadians(fieldOfView / 2)));
        return Math.Min(_threshold, 2 * float.RadiansToDegrees(half));
    }

    protected override void Start()
    {
        Camera camera = Node.Require<Camera>();
        camera.FieldOfView = Fit(camera.FieldOfView, Utils.GetResolution(), Utils.ReferenceResolution);
    }
}
