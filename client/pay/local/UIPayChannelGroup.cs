namespace Tidewarden.Client;

/// <summary>The row of channels over the shop's diamond packs.</summary>
public sealed class UIPayChannelGroup : PayChannelSelector
{
    private const int HorMaxShowItemNum = 5, FewChannels = 3;

    private static readonly Vector2 NormalSize = new(110, 74), SpecialSize = new(150, 74);

    [Bound] private Template _itemTemplate = null!;
    [Bound] private GridLayout _layout = null!;

    private readonly List<UIPayWayItem> _items = [];

    public string SelectedChannel
    {
        get;
        set
        {
            field = value;
            foreach (UIPayWayItem item in _items) item.SetSelected(item.Channel == value);
        }
    } = "";

    /// <summary>A routine. Nothing is made for a player who has only the store.</summary>
    public static IEnumerator Show(Node parent, int slibingIndex, Action<LocalPayManager.CreateStatus>? callback)
    {
        if (!LocalPayManager.Instance.CanShowLocalPayChannel(""))
            callback?.Invoke(LocalPayManager.CreateStatus.NotCreated);
        else yield return Create<UIPayChannelGroup>("LocalPay/Universal/UIPayChannelGroup", parent, slibingIndex, group => group.Fill(), callback);
    }

    protected override void ShowCurrent() => SelectedChannel = ProductMgr.s_defaultChannel;

    private void Fill()
    {
        List<string> channels = Channels.GetSupportedLocalPayChannel("");
        int across = Math.Min(channels.Count, HorMaxShowItemNum);
        _layout.CellSize = channels.Count <= FewChannels ? SpecialSize : NormalSize;
        _layout.Columns = across;
        Rect.Width = _layout.CellSize.X * across + _layout.Spacing.X * (across - 1) + _layout.Padding.Left + _layout.Padding.Right;
        foreach (string channel in channels)
        {
            _items.Add(_itemTemplate.Instantiate<UIPayWayItem>(_layout.Node));
            _items[^1].Initialize(channel, Select);
        }
    }

    private void Select(string channel)
    {
        SelectedChannel = channel;
        LocalPayManager.Instance.ReportClick(channel, new ReportModules(ReportPrimaryModuleID.pay));
        Channels.SetDefaultChannel(channel);
    }
}
