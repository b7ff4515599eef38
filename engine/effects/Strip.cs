namespace Tidewarden.Engine;

internal readonly record struct StripPoint(Vector3 Position, float Width, Color Color);

/// <summary>A band through points of the world that shows the viewer its flat side. The picture's width runs along it.</summary>
internal static class Strip
{
    public static void Add(QuadMesh mesh, List<StripPoint> points, Sprite? sprite, Quaternion facing)
    {
        mesh.Texture = sprite?.Texture ?? Texture.White;
        Box uv = sprite?.Uv ?? default;
        Vector3 forward = Vector3.Transform(Vector3.UnitZ, facing), side = default;
        QuadCorner lastLow = default, lastHigh = default;
        for (int i = 0; i < points.Count; i++)
        {
            (Vector3 position, float width, Color color) = points[i];
            Vector3 across = Vector3.Cross(forward, points[Math.Min(i + 1, points.Count - 1)].Position - points[Math.Max(i - 1, 0)].Position);
            if (across.LengthSquared() > 1e-12f) side = Vector3.Normalize(across);

            float u = uv.Left + uv.Width * (i + 0.5f) / points.Count;
            var low = new QuadCorner(position - side * width / 2, new Vector2(u, uv.Bottom), color);
            var high = new QuadCorner(position + side * width / 2, new Vector2(u, uv.Top), color);
            if (i > 0) mesh.Add(lastLow, lastHigh, high, low);
            (lastLow, lastHigh) = (low, high);
        }
    }
}
