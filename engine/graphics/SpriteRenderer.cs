namespace Tidewarden.Engine;

/// <summary>A picture in the scene, centred on its node.</summary>
public sealed class SpriteRenderer : Renderer
{
    private static readonly QuadMesh Mesh = new();

    [Bound] public Sprite? Sprite { get; set; }

    [Bound] public Color Color { get; set; } = Color.White;

    [Bound] public float PointsPerUnit { get; set; } = 100;

    [Bound] public bool Additive { get; set; }

    [Bound] public bool Grey { get; set; }

    [Bound] public bool FacesCamera { get; set; }

    protected override void Draw(Camera camera)
    {
        if (Sprite is null) return;
        Vector2 size = Sprite.Size / PointsPerUnit;
        Mesh.Clear();
        Mesh.Add(new Box(-size / 2, size), Sprite, Color);
        Matrix4x4 toWorld = FacesCamera
            ? Matrix4x4.CreateScale(Node.WorldScale) * Matrix4x4.CreateFromQuaternion(camera.Node.Rotation)
                * Matrix4x4.CreateTranslation(Node.Position)
            : Node.LocalToWorld;
        Painter.Draw(SoftEdges.Of(Mesh, toWorld), toWorld, Color.White, new PaintStyle { Additive = Additive, Grey = Grey, DepthTest = true });
    }
}
