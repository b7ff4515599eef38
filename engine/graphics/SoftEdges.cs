namespace Tidewarden.Engine;

/// <summary>
/// A picture that reaches the rim of its quads gets steps there when it is turned. Multisampling would double a frame's cost on software
/// graphics, so the rim of such a picture fades out over one pixel instead.
/// </summary>
internal static class SoftEdges
{
    // Pixels sideways for each pixel along an edge; below this it has no step to speak of.
    private const float Upright = 0.001f;

    private static readonly QuadMesh Softened = new();

    /// <summary>What to draw in place of a flat mesh, for the camera that is being drawn. It holds until the next call.</summary>
    public static QuadMesh Of(QuadMesh mesh, in Matrix4x4 toWorld)
    {
        if (toWorld is { M12: 0, M13: 0, M21: 0, M23: 0 } || mesh.Count == 0) return mesh;
        Vector2 origin = Painter.ToPixel(toWorld.Translation);
        Vector2 across = Painter.ToPixel(Vector3.Transform(Vector3.UnitX, toWorld)) - origin;
        Vector2 up = Painter.ToPixel(Vector3.Transform(Vector3.UnitY, toWorld)) - origin;
        return IsUpright(across) && IsUpright(up) ? mesh : WithRim(mesh, new Vector2(1 / across.Length(), 1 / up.Length()));
    }

    /// <param name="pixel">Its size in the mesh's units. The rim lies half inside the outline and half outside.</param>
    public static QuadMesh WithRim(QuadMesh mesh, Vector2 pixel)
    {
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (QuadCorner corner in mesh.Corners)
        {
            low = Vector2.Min(low, corner.Position.AsVector2());
            high = Vector2.Max(high, corner.Position.AsVector2());
        }

        Vector2 half = Vector2.MinNumber(pixel, high - low) / 2;

        Softened.Clear();
        Span<QuadCorner> inner = stackalloc QuadCorner[4], outer = stackalloc QuadCorner[4];
        Span<Vector2> outwards = stackalloc Vector2[4];
        for (int quad = 0; quad < mesh.Count; quad++)
        {
            Span<QuadCorner> corners = mesh.Corners.Slice(quad * 4, 4);
            if (Vector3.Cross(corners[2].Position - corners[0].Position, corners[3].Position - corners[1].Position) == Vector3.Zero) continue;
            for (int i = 0; i < 4; i++)
            {
                (Vector3 place, Vector2 uv, Color color) = corners[i];
                outwards[i] = new Vector2(Side(place.X, low.X, high.X), Side(place.Y, low.Y, high.Y));
                inner[i] = new QuadCorner(place - (outwards[i] * half).WithZ(), uv, color);
                outer[i] = new QuadCorner(place + (outwards[i] * half).WithZ(), uv, color.WithAlpha(0));
            }

            Softened.Texture = mesh.Textures[quad];
            Softened.Add(inner[0], inner[1], inner[2], inner[3]);
            for (int i = 3, next = 0; next < 4; i = next++)
                if (outwards[i] * outwards[next] is { X: > 0 } or { Y: > 0 })
                    Softened.Add(inner[i], outer[i], outer[next], inner[next]);
        }

        return Softened;
    }

    private static bool IsUpright(Vector2 edge) => Math.Min(Math.Abs(edge.X), Math.Abs(edge.Y)) <= Upright * edge.Length();

    private static int Side(float place, float low, float high) =>
        place - low < 1e-4f ? -1
        : high - place < 1e-4f ? 1
        : 0;
}
