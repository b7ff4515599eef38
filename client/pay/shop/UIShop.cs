namespace Tidewarden.Client;

/// <summary>The first page of the main screen: one list of titled groups.</summary>
public sealed class UIShop : UIWin
{
    /// <summary>What stays free above a group that the list has scrolled to.</summary>
    private const float GroupOffset = 40;

    private const float ScrollSeconds = 0.35f, NearEnd = 5;

    private static bool s_needChangePosition;

    [Bound] private Template _shopGroupGo = null!;
    [Bound] private Rect _contentTran = null!;
    [Bound] private ScrollView _scrollRect = null!;
    [Bound] private Node _loading = null!;

    private readonly List<UIShopGroupBase> _groupList = [];
    private Routine? _showContent;

    static UIShop() =>
        LoginEnd.Happened += () =>
        {
            s_currentShowType = ShopGroupType.AdBox;
            s_needChangePosition = false;
            s_itemsChanged = false;
        };

    /// <summary>The catalogue has changed since the groups were made.</summary>
    internal static bool s_itemsChanged { get; set; }

    internal static ShopGroupType s_currentShowType { get; private set; } = ShopGroupType.AdBox;

    internal static bool IsCurrentPage => NavigationMgr.Instance?.IsOnAssignPageByPageIndex((int)NavigationPageIndex.Shop) == true;

    private bool IsRebuilding => _showContent is { IsDone: false };

    private float EndOfList => Math.Max(0, _contentTran.Height - _scrollRect.Rect.Height);

    [NavigationPage(NavigationName.Shop)]
    public static IEnumerator Show()
    {
        if (ShopMgr.Instance is null) yield break; // the row of pages is shown alone, outside a login
        yield return UIManager.Instance.OpenWin(WinID.UIShop);
        PayController.CheckSupported();
    }

    /// <summary>Where the list scrolls to when the player next comes.</summary>
    public static void SetShowGroupType(ShopGroupType type)
    {
        s_currentShowType = type;
        s_needChangePosition = true;
    }

    public void ReLocateGroupUI() => Run(LocateGroupUI(moveToNext: false));

    public void ShowContent()
    {
        if (!IsRebuilding) _showContent = Run(Rebuild());
    }

    public bool ContainsProduct(string pid) => _groupList.Exists(group => group.ContainsProduct(pid));

    protected override void OnWinEnable()
    {
        Listeners.On(EventNames.OnSelectedPageChange, OnSelectedPageChange);
        Listeners.On<int>(EventNames.OnClickCurrentSelectTabAgain, page =>
        {
            if (page == (int)NavigationPageIndex.Shop) Run(LocateGroupUI(moveToNext: true));
        });
        Listeners.On(EventNames.FreshShopPosition, () => _groupList.ForEach(group => group.InitLocalPosition()));
        Listeners.On(EventNames.ProductRspBack, ShowContent);
    }

    protected override void OnOpen(object? openParams) => ShowContent();

    private static UIShopGroupBase AddKind(Node node, ShopGroupType type) => type switch
    {
        ShopGroupType.GuardCardBox => node.Add<UIShopGroupGuardCardBox>(),
        ShopGroupType.AdBox => node.Add<UIShopGroupADBox>(),
        ShopGroupType.Subscribe => node.Add<UIShopGroupSubscribe>(),
        ShopGroupType.DailyPackage => node.Add<UIShopGroupDailyPackage>(),
        ShopGroupType.AchievePackage => node.Add<UIShopGroupAchievePackage>(),
        _ => node.Add<UIShopGroupNormal>(),
    };

    private static float PlaceOf(UIShopGroupBase group) => Math.Abs(group.LocalY + GroupOffset);

    private IEnumerator Rebuild()
    {
        ShopMgr.ReportShopUITrack(ShopMgr.ShopStep.FreshShopUI, 0, ShopGroupType.Other);
        while (!ShopMgr.Instance.IsConfigBack || !ProductMgr.Instance.IsDataBack(false) || !ActivityCenterMgr.Instance.IsDataBack) yield return null;

        s_itemsChanged = false;
        _loading.SetActive(false);
        _contentTran.Node.DestroyChildren();
        _groupList.Clear();
        yield return null;
        foreach (ShopGroupDetail detail in ShopMgr.Instance.ShopGroups.Where(group => group is { Order: >= 0, Type: not ShopGroupType.Other }))
        {
            List<ShopListItem> items = ProductMgr.Instance.GetItemList(detail.Type);
            ShopMgr.ReportShopUITrack(ShopMgr.ShopStep.FreshShopUI, items.Count, detail.Type);
            Node node = _shopGroupGo.Instantiate(_contentTran.Node);
            node.Name = $"{detail.Type}Group";
            _groupList.Add(AddKind(node, detail.Type));
            _groupList[^1].SetContent(items, detail.HeadType, detail.Type);
            yield return null;
        }

        ShopMgr.ReportShopUITrack(ShopMgr.ShopStep.FinishGroupAdd, _groupList.Count, ShopGroupType.Other);
        if (IsCurrentPage) ReLocateGroupUI();
    }

    private void OnSelectedPageChange()
    {
        if (!IsCurrentPage)
        {
            UIShopTrade.NeedAutoShowShop = false;
            return;
        }

        ReportHelper.ReportToDataCenter(
            new ReportOptionalData(ReportAction.Enter, ReportOperationType.Active, new ReportModules(ReportPrimaryModuleID.pay)));
        GameManager.Instance.ReportEvent(GameAdEventName.OpenStoreUI, null);
        TrackerReportMgr.Instance.ReportOpenStoreUI();
        if (!ProductMgr.Instance.IsDataBack(false) || !ShopMgr.Instance.IsConfigBack)
        {
            // The player is early, or the first attempts have failed.
            ProductMgr.Instance.InitData();
            ShopMgr.Instance.Run(ShopMgr.Instance.RequestConfig());
            return;
        }

        if (s_itemsChanged) ShowContent();
        ReLocateGroupUI();
        ShopMgr.Instance.ClearTipState();
    }

    private IEnumerator LocateGroupUI(bool moveToNext)
    {
        do
        {
            yield return null;
        }
        while (IsRebuilding || _groupList.Exists(static group => group.IsBusy));

        List<UIShopGroupBase> shown = _groupList.FindAll(static group => group.Node.Active);
        if (moveToNext)
        {
            float y = _contentTran.AnchoredPosition.Y;
            UIShopGroupBase? next = y + NearEnd >= EndOfList ? null : shown.Find(group => PlaceOf(group) > y + 1);
            UIShopGroupBase? target = next ?? shown.FirstOrDefault();
            ScrollTo(target is null ? 0 : PlaceOf(target));
        }
        else if (s_needChangePosition && shown.Find(static group => group.Type == s_currentShowType) is { } wanted)
        {
            s_needChangePosition = false;
            ScrollTo(PlaceOf(wanted));
            wanted.PlayDropAinm();
        }
    }

    private void ScrollTo(float y)
    {
        _scrollRect.StopMoving();
        Tween.StopAll(_contentTran.Node);
        _contentTran.SlideYTo(Math.Min(y, EndOfList), ScrollSeconds);
    }
}
