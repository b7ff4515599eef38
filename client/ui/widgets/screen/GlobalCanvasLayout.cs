namespace Tidewarden.Client;

/// <summary>Moves its node, as it is made, under the canvas that outlives scenes.</summary>
public sealed class GlobalCanvasLayout : Component
{
    protected override void Awake()
    {
        if (CanvasSingleton.GetCanvas() is { } canvas) Node.SetParent(canvas.Node);
    }
}
