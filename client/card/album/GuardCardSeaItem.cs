namespace Tidewarden.Client;

/// <summary>One sea of the album: its name, and its groups in rows of three.</summary>
public sealed class GuardCardSeaItem : Component
{
    private const float TitleHeight = 39, TitleSpacing = 40, ItemSpacing = 29;
    private const int ItemNumPerLine = 3;

    [Bound] private Template _groupItemPrefab = null!;
    [Bound] private Node _seaNameGO = null!, _groupParent = null!;
    [Bound] private Text _seaNameText = null!;
    [Bound] private LayoutElement _layout = null!;

    private readonly List<GuardCardGroupItem> _groupItems = [];
    private readonly Listeners _listeners = new();
    private Color? _nameColor;

    public static float HeightOf(int groups)
    {
        int rows = (groups + ItemNumPerLine - 1) / ItemNumPerLine;
        return rows == 0 ? TitleHeight : TitleHeight + TitleSpacing + rows * GuardCardGroupItem.ItemHeight + (rows - 1) * ItemSpacing;
    }

    public void SetItem(GuardCardSeaData sea, GuardCardItemShowMode mode)
    {
        _seaNameGO.SetActive(GuardCardMgr.Instance.cardSeaDataList.Count > 1);
        _seaNameText.Value = sea.Name;
        SetMode(mode);
        _layout.PreferredHeight = HeightOf(sea.groupDataList.Count);
        while (_groupItems.Count < sea.groupDataList.Count)
            _groupItems.Add(_groupItemPrefab.Instantiate<GuardCardGroupItem>(_groupParent));
        for (int i = 0; i < _groupItems.Count; i++)
        {
            if (i < sea.groupDataList.Count) _groupItems[i].SetItem(sea.groupDataList[i], mode);
            else _groupItems[i].HideItem();
        }
    }

    protected override void OnEnable() => _listeners.On<GuardCardItemShowMode>(EventNames.OnChangeGuardCardShowMode, SetMode);

    protected override void OnDisable() => _listeners.Clear();

    // While the player chooses, the name stands on the dark mask.
    private void SetMode(GuardCardItemShowMode mode)
    {
        _nameColor ??= _seaNameText.Color;
        _seaNameText.Color = mode == GuardCardItemShowMode.Normal ? _nameColor.Value : Color.White;
    }
}
