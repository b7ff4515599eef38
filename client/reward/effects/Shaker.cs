namespace Tidewarden.Client;

/// <summary>Shakes a node, or else the game camera of the present view. It is enabled only while it does.</summary>
public sealed class Shaker : Component
{
    [Bound] public Vector3 positionRange;
    [Bound] public Vector3 eulerAnglesRange;

    /// <summary>With 0 it goes on until it is stopped.</summary>
    [Bound] public float duration;

    [Bound] public Node? target;

    private Node? _trans;
    private Vector3 _originPosition, _originEulerAngles;
    private float _shaken;

    public void Shake()
    {
        Stop();
        if ((target ?? Global.Camera?.CameraComponent.Node) is not { } camera) return;
        (_trans, _originPosition, _originEulerAngles, _shaken) = (camera, camera.LocalPosition, camera.LocalEuler, 0);
        Enabled = true;
    }

    public void Stop()
    {
        Enabled = false;
        if (_trans.Alive() is { } camera) (camera.LocalPosition, camera.LocalEuler) = (_originPosition, _originEulerAngles);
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
        camera.LocalPosition = _originPosition + positionRange * Chance.Show.InsideSphere();
        camera.LocalEuler = _originEulerAngles;
        camera.LocalRotation *= Maths.Euler(eulerAnglesRange * Chance.Show.InsideSphere());
    }
}
