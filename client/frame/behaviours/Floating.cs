namespace Tidewarden.Client;

/// <summary>Lets its node bob up and down around the place where it starts.</summary>
public sealed class Floating : Component
{
    /// <summary>How far the wave goes on in a frame, in radians.</summary>
    [Bound] public float perRadian = 0.03f;
    [Bound] public float radius = 0.8f;
    [Bound] public bool local = true;

    private Vector3 _initPosition;
    private float _radian;

    protected override void Start() => _initPosition = local ? Node.LocalPosition : Node.Position;

    protected override void Update()
    {
        _radian = (_radian + perRadian) % MathF.Tau;
        Vector3 position = _initPosition + new Vector3(0, MathF.Cos(_radian) * radius, 0);
        if (local) Node.LocalPosition = position;
        else Node.Position = position;
    }
}
