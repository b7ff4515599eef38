namespace Tidewarden.Engine;

/// <summary>Lays a picture over all that the camera beside it has drawn. Cameras of a greater depth draw over it.</summary>
public sealed class CameraVeil : Renderer
{
    private static readonly QuadMesh Mesh = new();

    public CameraVeil() => SortingLayer = int.MaxValue;

    [Bound] public Sprite? Sprite { get; set; }

    [Bound] public Color Color { get; set; } = Color.White;

    internal override bool IsSeenBy(Camera? camera) => camera?.Node == Node;

    protected override void Draw(Camera camera)
    {
        Mesh.Clear();
        Mesh.Add(new Box(0, 0, 1, 1), Sprite, Color);
        foreach (ref QuadCorner corner in Mesh.Corners)
            corner.Position = camera.ViewportToWorld(corner.Position with { Z = camera.Near * 2 });
        Painter.Draw(Mesh, Matrix4x4.Identity, Color.White, default);
    }
}
