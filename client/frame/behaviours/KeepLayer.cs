namespace Tidewarden.Client;

/// <summary>Keeps its node on the layer on which it was made, whatever is done to the branch.</summary>
public sealed class KeepLayer : Component
{
    private int _layer;

    protected override void Awake() => _layer = Node.Layer;

    protected override void LateUpdate() => Node.Layer = _layer;
}
