namespace Tidewarden.Engine;

/// <summary>A band through points, turned to the camera: an aiming line, a rope, a route.</summary>
public sealed class LineRenderer : Renderer
{
    private static readonly QuadMesh Band = new();

    [Bound] public List<Vector3> Points { get; set; } = [];

    /// <summary>Whether the points are places in the world, and not below the node.</summary>
    [Bound] public bool InWorld { get; set; }

    [Bound] public float StartWidth { get; set; } = 0.1f;

    [Bound] public float EndWidth { get; set; } = 0.1f;

    [Bound] public Color StartColor { get; set; } = Color.White;

    [Bound] public Color EndColor { get; set; } = Color.White;

    /// <summary>Stretched along the whole line.</summary>
    [Bound] public Sprite? Sprite { get; set; }

    [Bound] public bool Additive { get; set; }

    /// <summary>The band in the world, as somebody sees it who looks in a direction.</summary>
    internal void Build(QuadMesh mesh, Vector3 looking)
    {
        mesh.Clear();
        mesh.Texture = Sprite?.Texture ?? Texture.White;
        Box picture = Sprite?.Uv ?? default;
        QuadCorner lastLeft = default, lastRight = default;
        for (int i = 0; i < Points.Count && Points.Count > 1; i++)
        {
            float along = (float)i / (Points.Count - 1), u = picture.X + picture.Width * along;
            Vector3 across = Vector3.Cross(looking, PointAt(Math.Min(i + 1, Points.Count - 1)) - PointAt(Math.Max(i - 1, 0)));
            across *= float.Lerp(StartWidth, EndWidth, along) / 2 / Math.Max(across.Length(), 1e-6f);
            Color color = Color.Lerp(StartColor, EndColor, along);
            var left = new QuadCorner(PointAt(i) + across, new Vector2(u, picture.Y + picture.Height), color);
            var right = new QuadCorner(PointAt(i) - across, new Vector2(u, picture.Y), color);
            if (i > 0) mesh.Add(lastRight, lastLeft, left, right);
            (lastLeft, lastRight) = (left, right);
        }
    }

    protected override void Draw(Camera camera)
    {
        Build(Band, camera.Node.Forward);
        Painter.Draw(Band, Matrix4x4.Identity, Color.White, new PaintStyle { Additive = Additive, DepthTest = true });
    }

    private Vector3 PointAt(int index) => InWorld ? Points[index] : Node.ToWorld(Points[index]);
}
