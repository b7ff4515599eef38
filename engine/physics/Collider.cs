namespace Tidewarden.Engine;

/// <summary>A shape about a node that bodies can touch while it is enabled. Nothing bounces off it.</summary>
public abstract class Collider : Component
{
    private static readonly List<Collider> RunningList = [];

    [Bound] public Vector3 Center { get; set; }

    internal static IReadOnlyList<Collider> Running => RunningList;

    internal Vector3 WorldCenter => Node.ToWorld(Center);

    /// <summary>The share of the way at which a moving shape first touches this one.</summary>
    internal abstract float? FirstTouch(Vector3 from, Vector3 to, Collider moving);

    /// <summary>How far the shape reaches from its centre in a direction of the world.</summary>
    internal abstract float Reach(Vector3 direction);

    protected override void OnEnable() => RunningList.Add(this);

    protected override void OnDisable() => RunningList.Remove(this);
}
