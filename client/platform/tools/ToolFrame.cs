namespace Tidewarden.Client;

/// <summary>What the developers' tools share: a button that does away with the tool, and perhaps one that folds it out of the way.</summary>
public sealed class ToolFrame : Component
{
    [Bound] private Button _close = null!;
    [Bound] private Button? _fold;
    [Bound] private Node? _body;

    protected override void Awake()
    {
        _close.Clicked += () => Node.Destroy();
        _fold?.Clicked += () => _body?.SetActive(!_body.Active);
    }
}
