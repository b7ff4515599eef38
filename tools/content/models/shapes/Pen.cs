namespace Tidewarden.Content;

/// <summary>Adds triangles to a shape: in a space of its own, with a finish, in the wind or not.</summary>
internal sealed record Pen(Shape Shape)
{
    public float Gloss { get; init; }
    public float Glow { get; init; }

    /// <summary>Where its space begins, in the shape's.</summary>
    public Vector3 Origin => Space.Translation;

    private Matrix4x4 Space { get; init; } = Matrix4x4.Identity;
    private Func<Vector3, float>? Wind { get; init; }
    private int Rotor { get; init; }

    private float Scale => Vector3.TransformNormal(Vector3.UnitY, Space).Length();

    public Pen Inside(Matrix4x4 place) => this with { Space = place * Space };

    /// <summary>For a plant of this height: the higher above its foot, the more it moves.</summary>
    public Pen Swaying(float height)
    {
        float foot = Space.Translation.Y, top = height * Scale;
        return this with { Wind = point => 0.7f * MathF.Pow(Math.Clamp((point.Y - foot) / top, 0, 1.2f), 2) };
    }

    /// <summary>For a cloth of this length: the farther from its pole, the more it moves.</summary>
    public Pen Fluttering(float length)
    {
        Vector3 pole = Space.Translation;
        float end = length * Scale;
        return this with { Wind = point => 0.5f * Math.Min(1, float.Hypot(point.X - pole.X, point.Z - pole.Z) / end) };
    }

    /// <summary>For a part that turns about the z axis of this space.</summary>
    public Pen Spinning(float speed)
    {
        Shape.Rotors.Add(new Rotor(Space.Translation, Vector3.Normalize(Vector3.TransformNormal(Vector3.UnitZ, Space)), speed));
        return this with { Rotor = Shape.Rotors.Count };
    }

    /// <summary>A flat facet, as a fan from its first point.</summary>
    public void Polygon(Vector3 color, params ReadOnlySpan<Vector3> points)
    {
        Vector3 a = Vector3.Transform(points[0], Space);
        for (int i = 2; i < points.Length; i++)
        {
            Vector3 b = Vector3.Transform(points[i - 1], Space), c = Vector3.Transform(points[i], Space);
            if (!HasArea(a, b, c)) continue;
            Vector3 normal = Vector3.Normalize(Vector3.Cross(b - a, c - a));
            Add(a, normal, color);
            Add(b, normal, color);
            Add(c, normal, color);
        }
    }

    /// <summary>A fan of triangles over which light and colour run without edges.</summary>
    public void Curved(params ReadOnlySpan<(Vector3 Position, Vector3 Normal, Vector3 Color)> points)
    {
        Matrix4x4.Invert(Space, out Matrix4x4 back);
        Matrix4x4 forNormals = Matrix4x4.Transpose(back);
        for (int i = 2; i < points.Length; i++)
        {
            if (!HasArea(points[0].Position, points[i - 1].Position, points[i].Position)) continue;
            ReadOnlySpan<(Vector3, Vector3, Vector3)> triangle = [points[0], points[i - 1], points[i]];
            foreach ((Vector3 position, Vector3 normal, Vector3 color) in triangle)
                Add(Vector3.Transform(position, Space), Vector3.Normalize(Vector3.TransformNormal(normal, forNormals)), color);
        }
    }

    private static bool HasArea(Vector3 a, Vector3 b, Vector3 c) => Vector3.Cross(b - a, c - a).LengthSquared() > 1e-13f;

    private void Add(Vector3 position, Vector3 normal, Vector3 color) =>
        Shape.Corners.Add(new Corner(position, normal, color, Gloss, Glow, Wind?.Invoke(position) ?? 0, Rotor));
}
