namespace Tidewarden.Engine;

/// <summary>
/// When it starts, it shows all that is switched off below its node for a moment between two frames, where nobody sees it. What an
/// effect costs only the first time (binding its clips, drawing its letters, sending its pictures to the driver) then falls into the
/// loading, and not into the effect's first frame.
/// </summary>
public sealed class Rehearsal : Component
{
    private const float Moment = 1e-3f;

    protected override void Start()
    {
        (Node Node, bool Active)[] before = [.. Node.Branch().Select(node => (node, node.Active))];
        Node[] unseen = [.. Node.Branch().Where(node => !node.ActiveInTree)];
        foreach (Node node in unseen) node.SetActive(true);
        Layout.Run();

        var mesh = new QuadMesh();
        foreach (Component component in unseen.SelectMany(node => node.ComponentArray).Where(component => component.IsRunning).ToArray())
        {
            (component as IMoving)?.Move(Moment);
            if (component is Particles particles) particles.Emit();
            if (component is Drawing drawing) drawing.Build(mesh, Quaternion.Identity);
            if (component is Graphic graphic) Upload(graphic.Mesh);
        }

        Upload(mesh);
        foreach ((Node node, bool active) in before) node.SetActive(active);
    }

    private static void Upload(QuadMesh mesh)
    {
        if (!GameWindow.IsOpen) return;
        foreach (Texture texture in mesh.Textures)
            if (texture.Prepare()) _ = texture.Id;
    }
}
