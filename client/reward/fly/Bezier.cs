namespace Tidewarden.Client;

/// <summary>Points of Bezier curves of the degrees 2 to 5. Outside 0 to 1, t gives the nearer end.</summary>
public static class Bezier
{
    public static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, float t) => Blend([p0, p1, p2], t);

    public static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) => Blend([p0, p1, p2, p3], t);

    public static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, Vector3 p4, float t) => Blend([p0, p1, p2, p3, p4], t);

    public static Vector3 GetPoint(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, Vector3 p4, Vector3 p5, float t) =>
        Blend([p0, p1, p2, p3, p4, p5], t);

    /// <summary>Mixes neighbours until one point is left, which sums to the Bernstein form of any degree.</summary>
    private static Vector3 Blend(Span<Vector3> points, float t)
    {
        t = Maths.Clamp01(t);
        for (int left = points.Length - 1; left > 0; left--)
            for (int i = 0; i < left; i++) points[i] = points[i] * (1 - t) + points[i + 1] * t;
        return points[0];
    }
}
