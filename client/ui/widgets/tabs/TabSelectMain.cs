namespace Tidewarden.Client;

/// <summary>Shows the page of the selected tab, and makes that tab larger than the others.</summary>
public sealed class TabSelectMain : Component
{
    [Bound] private TabGroup _tabGroup = null!;
    [Bound] private Vector2 _tabBtnSmallSize = new(181, 58);
    [Bound] private Vector2 _tabBtnLargeSize = new(212, 69);

    private bool _isWired;

    /// <summary>A page for each tab.</summary>
    [Bound] public TabSelectItem?[] SelectList { get; set; } = [];

    public Action<int>? OnTabSelectChanged { get; set; }

    public int SelectedIndex => _tabGroup.SelectedIndex;

    public void SetDefaultSelectIndex(int index)
    {
        Wire();
        _tabGroup.SelectedIndex = index;
    }

    protected override void Awake() => Wire();

    // A window awakes before its parts, and may select a tab then.
    private void Wire()
    {
        if (_isWired) return;
        _isWired = true;
        _tabGroup.SelectedIndex = -1;
        _tabGroup.onChanged = OnChanged;
        foreach (TabSelectItem? page in SelectList) page?.Init();
    }

    private void OnChanged(int index)
    {
        for (int i = 0; i < _tabGroup.ButtonCount; i++)
        {
            if (_tabGroup.Buttons[i]?.Node.Get<LayoutElement>() is not { } tab) break;
            Vector2 size = i == index ? _tabBtnLargeSize : _tabBtnSmallSize;
            (tab.PreferredWidth, tab.PreferredHeight) = (size.X, size.Y);
        }
        for (int i = 0; i < SelectList.Length; i++)
        {
            if (i == index) SelectList[i]?.Show();
            else SelectList[i]?.Hide();
        }
        OnTabSelectChanged?.Invoke(index);
    }
}
