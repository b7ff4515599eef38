namespace Tidewarden.Client;

/// <summary>A numbered tick box, for a developer's panel. It begins unticked.</summary>
public sealed class UIIslandOprPanelStealItem : Component
{
    private int _index;

    public Action<int, bool>? onToggleChanged { get; set; }

    public void SetIndex(int index) => _index = index;

    protected override void Awake()
    {
        Toggle toggle = Node.GetBelow<Toggle>()!;
        toggle.IsOn = false;
        toggle.Changed += isOn => onToggleChanged?.Invoke(_index, isOn);
    }
}
