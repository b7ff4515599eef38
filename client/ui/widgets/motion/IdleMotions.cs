namespace Tidewarden.Client;

/// <summary>Lets a thing in the scene hover. All of them rise and sink together.</summary>
public sealed class ItemFloat : Component
{
    private const float Rate = 0.8f, Range = 0.07f;

    private Vector3 _startPos;

    protected override void Start() => _startPos = Node.LocalPosition;

    protected override void Update() => Node.LocalPosition = _startPos + new Vector3(0, (float)Math.Sin(Time.ExactNow * Rate) * Range, 0);
}

/// <summary>Turns its node about its own forward axis.</summary>
public sealed class ItemRotate : Component
{
    /// <summary>Degrees a second.</summary>
    [Bound] public float rotateSpeed = 120;

    protected override void Update() =>
        Node.LocalRotation = Quaternion.Normalize(Node.LocalRotation * Maths.Euler(new Vector3(0, 0, rotateSpeed * Time.Delta)));
}
