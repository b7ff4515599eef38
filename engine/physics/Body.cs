namespace Tidewarden.Engine;

/// <summary>
/// Moves its node on the fixed step: unit mass, no drag, no gravity but <see cref="Force"/>. With an enabled collider on the
/// same node it reports what it runs into, however thin that is and however fast it flies.
/// </summary>
public sealed class Body : Component
{
    private static readonly List<Body> RunningList = [];

    private readonly List<Collider> _touching = [];
    private Vector3 _push;

    static Body() => World.Hook(FramePhase.Fixed, StepAll);

    /// <summary>Before each step: the place for <see cref="AddForce"/> and whatever else goes by steps.</summary>
    public event Action? Stepping;

    /// <summary>
    /// Once when it begins to touch a collider; the node stands at the point of contact. If no listener changes the body's
    /// velocity or place, it flies on through.
    /// </summary>
    public event Action<Collider>? Touched;

    /// <summary>World units a second.</summary>
    [Bound] public Vector3 Velocity { get; set; }

    /// <summary>Acts in every step.</summary>
    [Bound] public Vector3 Force { get; set; }

    /// <summary>Radians a second about the world's axes.</summary>
    [Bound] public Vector3 AngularVelocity { get; set; }

    /// <summary>Acts in the next step only.</summary>
    public void AddForce(Vector3 force) => _push += force;

    protected override void OnEnable() => RunningList.Add(this);

    protected override void OnDisable()
    {
        RunningList.Remove(this);
        _touching.Clear();
    }

    private static void StepAll()
    {
        using var bodies = ScratchList<Body>.Take();
        bodies.Items.AddRange(RunningList);
        foreach (Body body in bodies.Items)
            if (body.IsRunning) body.Step(Time.FixedDelta);
    }

    private void Step(float seconds)
    {
        Log.Guard(Stepping);

        // The mean of the velocities before and after keeps it exactly on the parabola that an aim was worked out for.
        Vector3 before = Velocity;
        Velocity += (Force + _push) * seconds;
        _push = default;
        float turn = AngularVelocity.Length();
        if (turn > 0)
            Node.Rotation = Quaternion.CreateFromAxisAngle(AngularVelocity / turn, turn * seconds) * Node.Rotation;

        Vector3 start = Node.Position, way = (before + Velocity) / 2 * seconds;
        if (Node.Get<Collider>() is not { IsRunning: true } own) _touching.Clear();
        else if (!FlyThroughContacts(own, start, way)) return;
        if (way != Vector3.Zero) Node.Position = start + way;
    }

    /// <summary>False when a listener has taken the body over.</summary>
    private bool FlyThroughContacts(Collider own, Vector3 start, Vector3 way)
    {
        Vector3 from = own.WorldCenter, velocity = Velocity;
        for (int i = _touching.Count - 1; i >= 0; i--)
            if (!_touching[i].IsRunning || _touching[i].FirstTouch(from, from + way, own) is null)
                _touching.RemoveAt(i);

        while (NextContact(own, from, from + way) is ({ } other, var share))
        {
            _touching.Add(other);
            Node.Position = start + way * share;
            Vector3 contact = Node.Position;
            Touched?.Invoke(other);
            if (!IsRunning || Velocity != velocity || Node.Position != contact) return false;
        }

        return true;
    }

    private (Collider? Other, float Share) NextContact(Collider own, Vector3 from, Vector3 to)
    {
        (Collider? Other, float Share) next = (null, float.MaxValue);
        for (int i = 0; own.IsRunning && i < Collider.Running.Count; i++)
        {
            Collider other = Collider.Running[i];
            if (other.Node == Node || other.Node.IsBelow(Node) || _touching.Contains(other)) continue;
            if (other.FirstTouch(from, to, own) is { } share && share < next.Share) next = (other, share);
        }

        return next;
    }
}
