namespace Tidewarden.Engine;

/// <summary>Fills whatever a camera's solid things leave free with the colours of the <see cref="Climate"/>.</summary>
public sealed class Sky : MeshRenderer
{
    // In the units of the picture: one triangle that covers all of it.
    private static readonly Mesh WholePicture = new(
        [new(new Vector3(-1, -1, 0), Vector4.One), new(new Vector3(3, -1, 0), Vector4.One), new(new Vector3(-1, 3, 0), Vector4.One)],
        [0, 1, 2]);

    public Sky()
    {
        Mesh = WholePicture;
        SharedMaterial = new Material(Surface.Sky);
        Order = 4;
    }
}
