namespace Tidewarden.Client;

/// <summary>The entrances at the edges of the build page: the sea chart, the gifts of helping friends, and the gold mine.</summary>
public sealed class UIIsland : UIWin
{
    private const float HideDistance = 120;

    [Bound] private Rect _leftEntranceRootRectTrans = null!;
    [Bound] private Rect _rightRectTrans = null!;
    [Bound] private Button _mapButton = null!;
    [Bound] private Button _helpGift = null!;
    [Bound] private Node _helpNotice = null!;
    [Bound] private Node _helpGiftTips = null!;
    [Bound] private Node _mineGo = null!;
    [Bound] private Button _mineButton = null!;
    [Bound] private Node _mineNotice = null!;

    private float _showLeftEntrancePosition, _showRightPosition;

    [OnLogin(LoginStep.UIIsland)]
    internal static IEnumerator Initialize() => UIManager.Instance.OpenWin(WinID.UIIsland);

    protected override void OnAwake()
    {
        _mapButton.Clicked += OnEntranceMap;
        _helpGift.Clicked += OnOpenHelpGift;
        _mineButton.Clicked += OnMineButtonClick;
        GuideMgr.Instance.SetTarget(GuideTargetID.SavingPot, _mineGo, GuideTargetType.UI);
        SetupPosition();
    }

    protected override void OnWinEnable()
    {
        Listeners.On(EventNames.RefreshFriendHelpRedDot, RefreshFriendHelp);
        Listeners.On(EventNames.FucConfigBack, HandleMineGoVisibleState);
        Listeners.On<string>(EventNames.RefreshActivityStatus, OnRefreshActivityStatus);
        Listeners.On(PropertyUtils.MoneyChangeEventName, OnMoneyChanged);
        Listeners.On(EventNames.OnSelectedPageChange, OnSelectedPageChange);
        Listeners.On(GameStateMgr.Instance.UIIslandVisible, HandleUIVisibility);
    }

    protected override void OnOpen(object? openParams)
    {
        StopRoutines();
        Run(RefreshEntrance());
        OnMoneyChanged();
        RefreshFriendHelp();
        HandleMineGoVisibleState();
        HandleUIVisibility(GameStateMgr.Instance.UIIslandVisible && !Global.userData.IsOnNoviceGuide);
    }

    private static void Report(ReportEntranceClickModuleID id) => ActivityDataFactory.ReportEntranceClick(ActivityPosition.Custom, id);

    private static void OnEntranceMap()
    {
        Report(ReportEntranceClickModuleID.IslandMap);
        CoroutineProxy.Start(UIMapAerialViewNew.Show(OnMapMapAerialViewReturnBack));
    }

    private static void OnMapMapAerialViewReturnBack() => CoroutineProxy.Start(Global.Camera!.Play(CameraStatus.Build));

    private static void OnOpenHelpGift()
    {
        Report(ReportEntranceClickModuleID.AssistantBtn);
        UIManager.Open(WinID.UIFriendHelpList);
    }

    private static void OnMineButtonClick()
    {
        Report(ReportEntranceClickModuleID.glodmine);
        SavingPotMgr.Instance.Enter();
    }

    private void SetupPosition()
    {
        _showLeftEntrancePosition = _leftEntranceRootRectTrans.AnchoredPosition.X;
        _showRightPosition = _rightRectTrans.AnchoredPosition.X;
    }

    private void HandleUIVisibility(bool visible)
    {
        UIMainEntrance.ChangeVisible(_leftEntranceRootRectTrans, visible, _showLeftEntrancePosition, _showLeftEntrancePosition - HideDistance);
        UIMainEntrance.ChangeVisible(_rightRectTrans, visible, _showRightPosition, _showRightPosition + HideDistance);
        RefreshHelpStatus();
    }

    private IEnumerator RefreshEntrance()
    {
        while (true)
        {
            RefreshHelpStatus();
            yield return Wait.Seconds(1);
        }
    }

    private void RefreshHelpStatus() => 
        _helpGiftTips.SetActive(FriendHelpMgr.Instance.IsGiftFull && GameStateMgr.Instance.UIIslandVisible);

    private void RefreshFriendHelp()
    {
        bool giftsWait = FriendHelpMgr.Instance.NeedNoticeClaim;
        _helpGift.Node.SetActive(giftsWait || GuideMgr.Instance.IsGuideFinish(GuideID.HelpUnlock));
        _helpNotice.SetActive(giftsWait);
    }

    private void HandleMineGoVisibleState() => _mineGo.SetActive(FucUnlockMgr.Instance.GetFucUnlockStateById(ActivityName.SavingPot));

    private void OnRefreshActivityStatus(string id)
    {
        if (id == ActivityName.SavingPot) HandleMineGoVisibleState();
    }

    private void OnMoneyChanged() => _mineNotice.SetActive(SavingPotMgr.Instance.CanUpgrade || SavingPotMgr.Instance.IsMoneyFull);

    // The camera may hear of the change after this window does, so its view cannot be asked yet.
    private void OnSelectedPageChange()
    {
        if (!NavigationMgr.Instance.IsOnAssignPageByPageIndex((int)NavigationPageIndex.Build)) return;
        OnMoneyChanged();
        RefreshFriendHelp();
    }
}
