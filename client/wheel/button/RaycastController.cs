namespace Tidewarden.Client;

/// <summary>An invisible surface that hands touches on to the <see cref="Button3D"/> behind it, while the wheel stands still.</summary>
public sealed class RaycastController : Cover, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler
{
    private const float Reach = 100;

    public void OnPointerDown(PointerEvent pointer) => ButtonAt(pointer.Position)?.HandlePointerDown();

    public void OnPointerUp(PointerEvent pointer) => ButtonAt(pointer.Position)?.HandlePointerUp();

    public void OnPointerClick(PointerEvent pointer) => ButtonAt(pointer.Position)?.HandleClick();

    private static Button3D? ButtonAt(Vector2 screen)
    {
        if (WheelButtonMgr.IsSpinning) return null;
        Camera? camera = Global.Camera?.CameraComponent is { IsRunning: true } own ? own : Camera.All.FirstOrDefault();
        if (camera is null || PointerShape.Cast(camera.ScreenRay(screen), LayerMask.All) is not { } shape) return null;
        return Vector3.Distance(camera.Node.Position, shape.Node.ToWorld(shape.Center)) <= Reach ? shape.Node.Get<Button3D>() : null;
    }
}
