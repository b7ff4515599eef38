namespace Tidewarden.Client;

/// <summary>
/// A <see cref="PointerListener"/> with one replaceable callback for each event, which is told the node: for rows that are refilled.
/// </summary>
public sealed class EventTriggerListener : PointerListener
{
    public VoidDelegate? onClick, onDown, onEnter, onExit, onUp;

    /// <summary>When the input field of the node gets the keyboard, and in every frame while it has it.</summary>
    public VoidDelegate? onSelect, onUpdateSelect;

    private bool _wasSelected;

    public EventTriggerListener()
    {
        Clicked += _ => onClick?.Invoke(Node);
        Down += _ => onDown?.Invoke(Node);
        Entered += _ => onEnter?.Invoke(Node);
        Exited += _ => onExit?.Invoke(Node);
        Up += _ => onUp?.Invoke(Node);
    }

    public delegate void VoidDelegate(Node node);

    public static EventTriggerListener Get(Node go) => go.GetOrAdd<EventTriggerListener>();

    protected override void Update()
    {
        bool selected = InputField.Focused?.Node == Node;
        if (selected && !_wasSelected) onSelect?.Invoke(Node);
        if (selected) onUpdateSelect?.Invoke(Node);
        _wasSelected = selected;
    }
}
