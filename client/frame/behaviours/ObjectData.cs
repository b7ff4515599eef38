namespace Tidewarden.Client;

/// <summary>Nodes that a template hands to whoever asks.</summary>
public sealed class ObjectData : Component
{
    [Bound] public List<Node> data = [];
}
