namespace Tidewarden.Client;

/// <summary>Offers the subscription. It closes with true when that has been bought.</summary>
public sealed class UIVipSubscription : UIWin
{
    [Bound] private Button _ruleButton = null!;
    [Bound] private Button _subscribeButton = null!;
    [Bound] private Text _subscribeBtnText = null!;
    [Bound] private UICdnImage _insetImage = null!;
    [Bound] private Node _defaultBg = null!;
    [Bound] private Node _loadingGO = null!;
    [Bound] private Node _tipsGo = null!;
    [Bound] private List<RewardPreviewItem> _dailyRewards = [];

    private ReportTernaryModuleID _openType;

    /// <summary>Its pid is empty until the catalogue has come, and when that has none.</summary>
    internal static ShopListItem Weekly => ProductMgr.Instance.GetSubTypeItem("weekly", ShopGroupType.Subscribe);

    /// <summary>A routine that ends when the window has opened.</summary>
    public static IEnumerator Show(
        ReportTernaryModuleID openWay, ReportAction reportAction, ReportOperationType operationType, Action<object?>? onClose)
    {
        GameGeneralMiniLogicMgr.Instance.ReportSubscriptionAction(reportAction, openWay, operationType);
        yield return UIManager.Instance.OpenWin(WinID.UIVipSubscription, onClose, openWay);
    }

    /// <summary>Opens the window for a player who has pressed one of its entrances.</summary>
    internal static void Enter(ReportTernaryModuleID openWay) =>
        CoroutineProxy.Start(Show(openWay, ReportAction.ClickEntrance, ReportOperationType.Active, null));

    protected override void OnAwake()
    {
        _ruleButton.Clicked += () => CoroutineProxy.Start(UIVipSubscriptionPrivileges.Show());
        _subscribeButton.Clicked += Subscribe;
        _insetImage.SetDownloadCompleteCallback(isLoaded => _defaultBg.Alive()?.SetActive(!isLoaded));
    }

    protected override void OnWinEnable()
    {
        Listeners.On<ShopListItem>(EventNames.PaySucc, item =>
        {
            if (item.buyType == ShopType.Subscription && IsOpened) Close(true);
        });
    }

    protected override void OnOpen(object? openParams)
    {
        if (openParams is not ReportTernaryModuleID openType)
        {
            Debug.LogError("Wrong openParams to open UIVipSubscription");
            Close(false);
            return;
        }

        _openType = openType;
        _insetImage.Url = LocalisedPictures.UrlOf("VipSubscription.Banner");
        StopRoutines();
        Listeners.Off(EventNames.OnVipSubscriptionStatusChanged);
        Listeners.On(EventNames.OnVipSubscriptionStatusChanged, ShowStatus);
        ShowStatus();
    }

    [WindowSample(WinID.UIVipSubscription)]
    private static object Sample() => ReportTernaryModuleID.MainUI;

    private void ShowStatus()
    {
        _tipsGo.SetActive(GameGeneralMiniLogicMgr.Instance.IsInSubscription);
        _subscribeButton.Node.SetActive(false);
        _loadingGO.SetActive(false);
        Weekly.reward.ShowForRewardPreviewItem(_dailyRewards);
        if (!_tipsGo.Active) Run(SetUpButton());
    }

    private IEnumerator SetUpButton()
    {
        _loadingGO.SetActive(true);
        if (!ProductMgr.Instance.IsDataBack(false)) yield return ProductMgr.Instance.WaitForData();
        ShopListItem weekly = Weekly;
        weekly.reward.ShowForRewardPreviewItem(_dailyRewards);
        while (!weekly.IsOfficalPriceSynced(false)) yield return null;
        _loadingGO.SetActive(false);
        _subscribeButton.Node.SetActive(weekly.pid != "" && !_tipsGo.Active);
        _subscribeBtnText.Value = Language.GetText("UIVipSubscription_subscribeBtnText", ProductMgr.FormatPrice(weekly));
    }

    private void Subscribe()
    {
        var modules = new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.diamond_subscribe, _openType);
        PayController.Pay(new PayController.Param { item = Weekly, modules = modules });
        GameGeneralMiniLogicMgr.Instance.ReportSubscriptionAction(ReportAction.ClickPay, _openType, ReportOperationType.Active);
    }
}
