namespace Tidewarden.Engine;

/// <summary>Turns its node for ever.</summary>
public sealed class Spinner : Component
{
    [Bound] public Vector3 Axis { get; set; } = Vector3.UnitZ;

    /// <summary>In degrees a second.</summary>
    [Bound] public float Speed { get; set; }

    protected override void Update() => Node.LocalRotation = Quaternion.Normalize(
        Node.LocalRotation * Quaternion.CreateFromAxisAngle(Vector3.Normalize(Axis), float.DegreesToRadians(Speed * Time.Delta)));
}
