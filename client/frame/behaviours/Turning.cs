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

/// <summary>Turns its node about any axes.</summary>
public sealed class Autorotation : Component
{
    /// <summary>In each fixed step; else in each frame.</summary>
    [Bound] public bool isFixed = true;
    [Bound] public bool worldSpace;

    /// <summary>Degrees a step.</summary>
    [Bound] public Vector3 eulerAnglesVelocity;

    protected override void OnEnable() => Run(FixedSteps());

    protected override void OnDisable() => StopRoutines();

    protected override void Update()
    {
        if (!isFixed) Turn();
    }

    private IEnumerator FixedSteps()
    {
        while (true)
        {
            yield return Yielders.FixedUpdate;
            if (isFixed) Turn();
        }
    }

    private void Turn()
    {
        if (eulerAnglesVelocity == Vector3.Zero) return;
        Quaternion step = Maths.Euler(eulerAnglesVelocity);
        if (worldSpace) Node.Rotation = Quaternion.Normalize(step * Node.Rotation);
        else Node.LocalRotation = Quaternion.Normalize(Node.LocalRotation * step);
    }
}

/// <summary>Sets the body beside it spinning.</summary>
public sealed class AngularVelocity : Component
{
    /// <summary>Radians a second.</summary>
    [Bound] public Vector3 angularVelocity;

    protected override void Awake() => Node.Get<Body>()?.AngularVelocity = angularVelocity;
}

/// <summary>Keeps its node facing forward, with its tilt, however its parent turns.</summary>
public sealed class LookAtTheTarget : Component
{
    protected override void Update() => Node.Euler = Node.Euler with { Y = 0 };
}
