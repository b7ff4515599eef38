namespace Tidewarden.Engine;

/// <summary>A shape about a node that bodies and rays can touch while it is enabled. Nothing bounces off it.</summary>
public abstract class Collider : Component
{
    private static readonly List<Collider> RunningList = [];

    [Bound] public Vector3 Center { get; set; }

    internal static IReadOnlyList<Collider> Running => RunningList;

    internal Vector3 WorldCenter => Node.ToWorld(Center);

    /// <summary>The nearest collider on the way between two places in the world, among the layers of a mask.</summary>
    public static Collider? FirstBetween(Vector3 from, Vector3 to, int layerMask = -1)
    {
        (Collider? first, float nearest) = (null, float.MaxValue);
        foreach (Collider collider in RunningList)
        {
            if ((layerMask & 1 << collider.Node.Layer) != 0 && collider.FirstTouch(from, to, null) is { } share && share < nearest)
                (first, nearest) = (collider, share);
        }

        return first;
    }

    /// <summary>The share of the way at which a moving shape, or a point, first touches this one.</summary>
    internal abstract float? FirstTouch(Vector3 from, Vector3 to, Collider? moving);

    /// <summary>How far the shape reaches from its centre in a direction of the world.</summary>
    internal abstract float Reach(Vector3 direction);

    protected override void OnEnable() => RunningList.Add(this);

    protected override void OnDisable() => RunningList.Remove(this);
}
