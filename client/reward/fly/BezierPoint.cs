namespace Tidewarden.Client;

/// <summary>A place that a <see cref="BezierCurve"/> passes, with the handles that bend its way in and its way out.</summary>
public sealed class BezierPoint : Component
{
    /// <summary>For whoever edits the path: how the two handles are meant to relate.</summary>
    [Bound] public HandleStyle handleStyle;

    /// <summary>In the node's own space; zero for none.</summary>
    [Bound] private Vector3 _handle1 = default, _handle2 = default;

    private Vector3 _lastPosition;

    public enum HandleStyle { Connected, Broken, None }

    public Vector3 position => Node.Position;

    public Vector3 globalHandle1 => Node.ToWorld(_handle1);

    public Vector3 globalHandle2 => Node.ToWorld(_handle2);

    internal BezierCurve? Curve { get; set; }

    internal bool HasHandle1 => _handle1 != Vector3.Zero;

    internal bool HasHandle2 => _handle2 != Vector3.Zero;

    protected override void Update()
    {
        if (Curve is not { dirty: false } || position == _lastPosition) return;
        Curve.dirty = true;
        _lastPosition = position;
    }
}
