namespace Tidewarden.Client;

/// <summary>Shows some nodes only while the window that was in front when this was switched on is in front.</summary>
public sealed class DisplayOnCurWin : Component
{
    [Bound] private List<Node> _goList = [];

    private readonly Listeners _listeners = new();
    private WinID _id;

    private static WinID Current => UIManager.Instance?.CurrentWinId ?? WinID.None;

    protected override void OnEnable()
    {
        _id = Current;
        _listeners.On(EventNames.OpenWindow, Refresh);
        _listeners.On(EventNames.CloseWindow, Refresh);
    }

    // A window wakes before it is on the list of open ones; by its first frame it is.
    protected override void Start()
    {
        if (Node.GetAbove<UIWin>() is not { IsOpened: true } own) return;
        _id = own.ID;
        Refresh();
    }

    protected override void OnDisable() => _listeners.Clear();

    private void Refresh()
    {
        foreach (Node node in _goList) node.Alive()?.SetActive(Current == _id);
    }
}
