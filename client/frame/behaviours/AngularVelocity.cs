namespace Tidewarden.Client;

/// <summary>Sets the body beside it spinning.</summary>
public sealed class AngularVelocity : Component
{
    /// <summary>Radians a second.</summary>
    [Bound] public Vector3 angularVelocity;

    protected override void Awake() => Node.Get<Body>()?.AngularVelocity = angularVelocity;
}
