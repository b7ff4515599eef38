namespace Tidewarden.Client;

/// <summary>Turns its node about one axis, and begins anew whenever it is switched on.</summary>
public sealed class Rotation : Component
{
    [Bound] public Axel axelChoose = Axel.none;

    /// <summary>Degrees a frame.</summary>
    [Bound] public float Rate;

    private Vector3 _angle;

    public enum Axel { x, y, z, none }

    protected override void Awake() => _angle = Node.LocalEuler;

    protected override void OnEnable() => Node.LocalEuler = _angle;

    protected override void Update()
    {
        if (axelChoose == Axel.none) return;
        Vector3 angles = Node.LocalEuler;
        angles[(int)axelChoose] += Rate;
        Node.LocalEuler = angles;
    }
}
