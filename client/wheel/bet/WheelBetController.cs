namespace Tidewarden.Client;

/// <summary>The bet area: keeps the bets on offer in step with the energy, and has the indicator announce a new highest one.</summary>
public sealed class WheelBetController : Component
{
    private readonly Listeners _listeners = new();
    private readonly GameTask _showBetTipsTask, _betAniTask;
    private WheelBetButton _betButton = null!;
    private WheelBetMultipleIndicator _betMultipleIndicator = null!;
    private bool _hasShowBetTipAni;

    private static int Energy => Global.userData.Energy.ValueInt;

    public WheelBetController()
    {
        _showBetTipsTask = new GameTask(ShowBetTips, static () => NavigationMgr.Instance.IsOnWheelPage && GameStateMgr.Instance.UnderPopupEnabled);
        _betAniTask = new GameTask(ShowBetAni, TaskPriority.BetChangeAni, static () =>
            GameStateMgr.Instance.ContentEnabled && !RewardMgr.Instance.IsDisplayingReward && !ShortCutManager.Instance.IsExcuteProcess);
    }

    protected override void Awake()
    {
        _betButton = Node.Require<WheelBetButton>("BetBtn");
        _betMultipleIndicator = Node.Require<WheelBetMultipleIndicator>("MultipleIndicator");
        _listeners.On<int>(EventNames.WheelMultipleChange, OnMultipleChange);
        _listeners.On(EventNames.BetMultipleChangeSignal, OnChangeSignal);
        _listeners.On(EventNames.BetMultipleNewGuideStarting, OnGuideStarting);
        _listeners.On(EventNames.BetMultipleGuidePlayFinish, () => GuideMgr.Instance.ReportGuide(GuideID.BetUnlockMultiple));
        _listeners.On<ValueChangedInfo>(EventNames.BeforePropertyChanged, OnBeforePropertyChanged);
        _listeners.On(EventNames.WheelEngryNotEnough, OnEnergyNotEnough);
        _listeners.On(EventNames.FucConfigBack, OnUnlocksKnown);
    }

    protected override void Start() => Run(Begin());

    protected override void OnDestroy() => _listeners.Clear();

    private static void OnChangeSignal()
    {
        if (!BetData.EnergyMoreOrEqualMulti) EventCenter.Invoke(EventNames.WheelMultipleChange, 1);
    }

    private IEnumerator Begin()
    {
        while (!BetData.Inited) yield return null;
        BetData.SetUseableMultiples(Energy);
        OnUnlocksKnown();
        var modules = new ReportModules(ReportPrimaryModuleID.action, ReportSecondaryModuleID.BetRotateModel);
        var report = new ReportOptionalData(ReportAction.PanelExposure, ReportOperationType.Automatic, modules) { IconId = BetData.UnlockedIndex };
        ReportHelper.ReportToDataCenter(report);
    }

    private void OnUnlocksKnown()
    {
        _betButton.RefreshVisible();
        _betMultipleIndicator.SetIndicator(true);
    }

    private void OnGuideStarting()
    {
        _betButton.PlayShowAni();
        _betMultipleIndicator.PlayBetAni();
        Run(Begin());
    }

    private void OnMultipleChange(int multiple)
    {
        BetData.SavedMultiple = multiple;
        _betButton.SetCurrentBetLevelText(multiple);
    }

    private void OnBeforePropertyChanged(ValueChangedInfo change)
    {
        if (change.Type != PropertyNames.Energy || change.TargetValue <= change.OriginValue) return;
        int oldHighest = BetData.UnlockedMultiple;
        int oldEnergy = BetData.ValidEnergy;
        BetData.SetUseableMultiples(int.CreateSaturating(change.TargetValue));
        if (BetData.UnlockedMultiple <= oldHighest) BetData.SetUseableMultiples(oldEnergy);
        else if (BetData.IsUnlocked) _showBetTipsTask.Invoke();
    }

    private void ShowBetTips()
    {
        _betMultipleIndicator.SetIndicator(false);
        _betMultipleIndicator.PlayBetAni();
        _hasShowBetTipAni = true;
    }

    private void OnEnergyNotEnough()
    {
        if (!BetData.IsUnlocked) return;
        int oldHighest = BetData.UnlockedMultiple;
        BetData.SetUseableMultiples(Energy);
        if (BetData.UnlockedMultiple == oldHighest) return;

        _betMultipleIndicator.SetIndicator(false);
        _hasShowBetTipAni = false;
        _betAniTask.Invoke();
        EventCenter.Invoke(EventNames.WheelMultipleChange, BetData.UnlockedMultiple);
    }

    private void ShowBetAni()
    {
        if (!_hasShowBetTipAni) _betMultipleIndicator.PlayBetAni();
    }
}
