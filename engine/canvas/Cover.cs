namespace Tidewarden.Engine;

/// <summary>Draws nothing and catches the pointer.</summary>
public class Cover : Graphic
{
    protected override void Build(QuadMesh mesh) { }
}
