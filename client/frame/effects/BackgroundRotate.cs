namespace Tidewarden.Client;

/// <summary>Turns its node about the upright axis.</summary>
public sealed class BackgroundRotate : Component
{
    /// <summary>Degrees a frame.</summary>
    [Bound] public float speed;

    public float currentSpeed;

    protected override void Start() => currentSpeed = speed;

    protected override void Update() => Node.LocalEuler += new Vector3(0, currentSpeed, 0);
}
