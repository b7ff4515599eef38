namespace Tidewarden.Engine;

/// <summary>Makes a thing in the scene catch the pointer, for the cameras that see its layer.</summary>
public abstract class PointerShape : Component
{
    private static readonly List<PointerShape> Running = [];

    [Bound] public Vector3 Center { get; set; }

    /// <summary>From the centre to the sides of the smallest box around it.</summary>
    public abstract Vector3 Reach { get; }

    /// <summary>The nearest shape that a ray meets on the given layers.</summary>
    public static PointerShape? Cast(Ray ray, LayerMask layers, float reach = float.MaxValue)
    {
        PointerShape? nearest = null;
        float best = reach;
        foreach (PointerShape shape in Running)
        {
            if (!layers.Has(shape.Node.Layer) || !ray.TryToLocal(shape.Node, out Ray local)) continue;
            if (shape.Distance(local with { Origin = local.Origin - shape.Center }) is { } distance && distance < best)
            {
                nearest = shape;
                best = distance;
            }
        }

        return nearest;
    }

    /// <summary>How far along a ray, seen from the centre, the shape begins; null when the ray misses.</summary>
    protected abstract float? Distance(Ray ray);

    protected override void OnEnable() => Running.Add(this);

    protected override void OnDisable() => Running.Remove(this);
}

public sealed class PointerBox : PointerShape
{
    [Bound] public Vector3 Size { get; set; } = Vector3.One;

    public override Vector3 Reach => Size / 2;

    protected override float? Distance(Ray ray)
    {
        Vector3 a = (-Size / 2 - ray.Origin) / ray.Direction, b = (Size / 2 - ray.Origin) / ray.Direction;
        Vector3 near = Vector3.Min(a, b), far = Vector3.Max(a, b);
        float enter = MathF.Max(0, MathF.Max(near.X, MathF.Max(near.Y, near.Z)));
        return enter <= MathF.Min(far.X, MathF.Min(far.Y, far.Z)) ? enter : null;
    }
}

public sealed class PointerSphere : PointerShape
{
    [Bound] public float Radius { get; set; } = 0.5f;

    public override Vector3 Reach => new(Radius);

    protected override float? Distance(Ray ray)
    {
        float speed = ray.Direction.LengthSquared();
        float closest = -Vector3.Dot(ray.Origin, ray.Direction) / speed;
        float inside = Radius * Radius - ray.At(closest).LengthSquared();
        if (inside < 0) return null;
        float half = MathF.Sqrt(inside / speed);
        return closest + half < 0 ? null : MathF.Max(0, closest - half);
    }
}
