namespace Tidewarden.Client;

/// <summary>What the player is offered who has run out of energy or coins. So far that is one window, <see cref="UIQuickPayment"/>.</summary>
public sealed class ShortCutManager : PlainSingleton<ShortCutManager>
{
    private GameTask? _noEngryPopTask, _checkEngryTask;

    /// <summary>The price that the player could not pay.</summary>
    public long QuickPayMoney { get; private set; }

    public bool IsExcuteProcess { get; private set; }

    private static bool IsShortOfEnergy =>
        !BetData.EnergyMoreOrEqualMulti && GameStateMgr.Instance.ContentEnabled && !GuideMgr.Instance.IsGuideing
        && Global.gameStatus == GameStatus.Playing && NavigationMgr.Instance.IsOnWheelPage;

    /// <summary>The tasks of the last login went with its queue.</summary>
    [OnLogin(LoginStep.InitShortCuts)]
    public static void Initialize() => Reset();

    public PopConfigInfo? GetPopConfigInfoByPopType(ShortCutPopType type) =>
        PopConfigInfo.Read(DynamicConfig.GetString(DynamicConfigKeys.NoMoneyEnergyPopConfig), type);

    public void SetQuickPayMoney(long money) => QuickPayMoney = money;

    /// <summary>Waits in the queue until the energy no longer covers the bet, then stops the button and makes the offer.</summary>
    public static void CheckEnergy()
    {
        if (Instance._checkEngryTask is not null) return;
        Instance._checkEngryTask = new GameTask(Instance.OnShortOfEnergy, TaskPriority.WheelNoEngryPopup, () => IsShortOfEnergy);
        Instance._checkEngryTask.Invoke();
    }

    public void ShowNoEngryPop()
    {
        if (_noEngryPopTask is not null || IsExcuteProcess) return;
        _noEngryPopTask = new GameTask(() => CoroutineProxy.Start(NoEngryPopHander()), TaskPriority.WheelNoEngryPopup,
            () => GameStateMgr.Instance.ContentEnabled);
        _noEngryPopTask.Invoke();
    }

    public void Show(ShopType type, ReportModules modules)
    {
        if (GuideMgr.Instance.IsGuideing || IsExcuteProcess || NewUserWheelAndBuildGuide.TryStart()) return;
        ReportHelper.ReportToDataCenter(new ReportOptionalData(ReportAction.PanelExposure, ReportOperationType.Automatic, modules));
        CoroutineProxy.Start(TriggerPaymentOptions(type, modules));
    }

    private void OnShortOfEnergy()
    {
        WheelButtonMgr.Instance.StopAutoPlay();
        ShowNoEngryPop();
        EventCenter.Invoke(EventNames.WheelEngryNotEnough);
        (GameTask? ended, _checkEngryTask) = (_checkEngryTask, null);
        ended?.Complete();
    }

    private IEnumerator NoEngryPopHander()
    {
        // The counter flashes first. Meanwhile the bet has fallen back, and the energy may do for that.
        using (Hold.Input()) yield return Yielders.GetWaitForSeconds(0.3f);
        if (BetData.EnergyMoreOrEqualMulti) UIBet.ShowBetTips("");
        else if (GameGeneralMiniLogicMgr.Instance.NeedShowPlatformBonus) GameGeneralMiniLogicMgr.Instance.ShowPlatformBonus();
        else Show(ShopType.Energy, new ReportModules(ReportPrimaryModuleID.play));
        while (IsExcuteProcess) yield return null;
        (GameTask? ended, _noEngryPopTask) = (_noEngryPopTask, null);
        ended?.Complete();
    }

    private IEnumerator TriggerPaymentOptions(ShopType type, ReportModules modules)
    {
        IsExcuteProcess = true;
        try
        {
            QuickPaymentOpenParam offer = type == ShopType.Money ? new QuickPaymentMoneyParam(QuickPayMoney) : new QuickPaymentEnergyRecommendParam();
            yield return UIManager.Instance.OpenWin(WinID.UIQuickPay, null, offer.SetReport(modules));
            while (UIManager.Instance.IsWinOpened(WinID.UIQuickPay)) yield return null;
        }
        finally
        {
            IsExcuteProcess = false;
        }
    }
}
