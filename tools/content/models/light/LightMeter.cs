namespace Tidewarden.Content;

/// <summary>Measures with rays how much of the sun (x) and of the sky (y) reaches points of a model. For one thread.</summary>
internal sealed class LightMeter(Obstacles obstacles)
{
    private const int SunRays = 8, SkyRays = 16;
    private const float SunSize = 0.04f, SunReach = 60, Lift = 0.02f;

    /// <summary>Only what is near hides the sky, so that corners darken and not whole walls.</summary>
    private const float SkyReach = 2.5f;

    private static readonly Vector2[] SkyDisc = Disc(SkyRays);
    private static readonly Vector3[] SunDirections =
        [.. Disc(SunRays).Select(p => Vector3.Normalize(Daylight.ToSun + Across(Daylight.ToSun, p * SunSize)))];

    private readonly Dictionary<(long Place, long Side), Vector2> _known = [];

    /// <summary>One number for all points that differ only by rounding.</summary>
    public static long NameOf(Vector3 point)
    {
        Vector3 steps = Vector3.Round(point * 256);
        return ((long)steps.X & 0x1FFFFF) << 42 | ((long)steps.Y & 0x1FFFFF) << 21 | (long)steps.Z & 0x1FFFFF;
    }

    /// <param name="middle">The middle of the triangle that the corner belongs to.</param>
    /// <param name="face">The side of it that is seen.</param>
    public Vector2 At(in Corner corner, Vector3 middle, Vector3 face)
    {
        // On round things rays start farther out: each flat facet would shade the next.
        float agreement = Vector3.Dot(corner.Normal, face);
        bool flat = Math.Abs(agreement) > 0.999f;
        Vector3 normal = agreement < 0 ? -corner.Normal : corner.Normal, lift = normal * (flat ? Lift : Lift * 3);
        (long, long) key = (NameOf(corner.Position), NameOf(normal / 8));
        if (_known.TryGetValue(key, out Vector2 light)) return light;

        // A corner often lies inside a neighbouring solid: then the light is taken nearer the middle.
        for (int step = 0;; step++)
        {
            Vector3 point = Vector3.Lerp(corner.Position, middle, step * 0.3f) + lift;
            float sky = Sky(point, normal);
            if (sky < 0.1f && step < 2) continue;
            light = new Vector2(Vector3.Dot(normal, Daylight.ToSun) < -0.2f ? 0 : Sun(point), sky);
            if (step == 0) _known[key] = light;
            return light;
        }
    }

    /// <summary>Evenly spread points of a disc of radius 1, from its rim inwards.</summary>
    private static Vector2[] Disc(int count) =>
        [.. Enumerable.Range(0, count).Select(i => new Vector2(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f)) * MathF.Sqrt(1 - (i + 0.5f) / count))];

    private static Vector3 Across(Vector3 direction, Vector2 offset)
    {
        Vector3 side = Vector3.Normalize(Vector3.Cross(direction, Math.Abs(direction.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY));
        return side * offset.X + Vector3.Cross(direction, side) * offset.Y;
    }

    private float Sun(Vector3 point)
    {
        int free = 0;
        for (int i = 0; i < SunRays; i++)
        {
            if (obstacles.IsFree(point, SunDirections[i], SunReach)) free++;
            if (i == 2 && free is 0 or 3) return free / 3; // the whole rim agrees
        }

        return (float)free / SunRays;
    }

    private float Sky(Vector3 point, Vector3 normal)
    {
        Vector3 side = Across(normal, Vector2.UnitX), up = Vector3.Cross(normal, side);
        int free = 0;
        foreach (Vector2 p in SkyDisc)
            if (obstacles.IsFree(point, side * p.X + up * p.Y + normal * MathF.Sqrt(1 - p.LengthSquared()), SkyReach))
                free++;
        return Math.Min(1, free * 1.2f / SkyRays);
    }
}
