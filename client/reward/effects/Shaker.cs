namespace Tidewarden.Client;

/// <summary>
/// Shakes a node, or else the game camera of the present view. It is enabled only while it does. Whoever moves or turns the node meanwhile
/// has their way.
/// </summary>
public sealed class Shaker : Component
{
    [Bound] public Vector3 positionRange;
    [Bound] public Vector3 eulerAnglesRange;

    /// <summary>With 0 it goes on until it is stopped.</summary>
    [Bound] public float duration;

    [Bound] public Node? target;

    private Node? _trans;
    private (Vector3 Position, Quaternion Rotation) _rest, _left;
    private float _shaken;

    public void Shake()
    {
        Stop();
        if ((target ?? Global.Camera?.CameraComponent.Node) is not { } camera) return;
        _trans = camera;
        _shaken = 0;
        _rest = _left = (camera.LocalPosition, camera.LocalRotation);
        Enabled = true;
    }

    public void Stop()
    {
        Enabled = false;
        if (_trans.Alive() is { } camera) TakeBack(camera);
        _trans = null;
    }

    protected override void LateUpdate()
    {
        if (_trans.Alive() is not { } camera || (duration > 0 && _shaken >= duration))
        {
            Stop();
            return;
        }

        _shaken += Time.Delta;
        TakeBack(camera);
        _rest = (camera.LocalPosition, camera.LocalRotation);
        camera.LocalPosition += positionRange * Chance.Show.InsideSphere();
        camera.LocalRotation *= Maths.Euler(eulerAnglesRange * Chance.Show.InsideSphere());
        _left = (camera.LocalPosition, camera.LocalRotation);
    }

    private void TakeBack(Node camera)
    {
        if (camera.LocalPosition == _left.Position) camera.LocalPosition = _rest.Position;
        if (camera.LocalRotation == _left.Rotation) camera.LocalRotation = _rest.Rotation;
    }
}
