namespace Tidewarden.Client;

/// <summary>Keeps its first child, a sparkle, on the upper right corner of the last letter but one of the text beside it.</summary>
public sealed class Bling : Component, IMeshEffect
{
    public void Modify(QuadMesh mesh)
    {
        if (mesh.Count >= 2 && Node.Children.Count > 0) Node.Children[0].LocalPosition = mesh.Corners[^7].Position;
    }
}
