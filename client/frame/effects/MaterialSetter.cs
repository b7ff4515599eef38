namespace Tidewarden.Client;

/// <summary>Sets the drawing order of what its node draws, and then removes itself.</summary>
public sealed class MaterialSetter : Component
{
    /// <summary>The higher is drawn later; -1 keeps the renderer's own order.</summary>
    [Bound] public int renderQueue = -1;

    protected override void Awake()
    {
        if (renderQueue != -1)
        {
            Node.Get<Drawing>()?.Order = renderQueue;
            Node.Get<Renderer>()?.Order = renderQueue;
        }
        Destroy();
    }
}
