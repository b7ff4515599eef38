namespace Tidewarden.Client;

/// <summary>Where features report milestones for analytics. Each goes to every handler, in their order.</summary>
public sealed class TrackerReportMgr : ComponentSingleton<TrackerReportMgr>
{
    private readonly List<TrackerReportHandlerBase> _handlerList = [];
    private readonly Listeners _listeners = new();

    private static int Uid => Global.userData.uid;

    public void ReportCompletedRegistration() => ReportEachHandler(handler => handler.ReportCompletedRegistration(new(Uid)));

    public void ReportLogin() =>
        ReportEachHandler(handler => handler.ReportLogin(new(LoginType.GetAbbreviationKeyInLanguage(Global.loginType), Uid)));

    /// <param name="dayNum">The day of the device's registration is the first.</param>
    public void ReportRetention(int dayNum) => ReportEachHandler(handler => handler.ReportRetention(new(dayNum)));

    public void ReportStartedTutorial() => ReportEachHandler(handler => handler.ReportStartedTutorial());

    public void ReportCompletedTutorial() => ReportEachHandler(handler => handler.ReportCompletedTutorial());

    public void ReportUnlockedAchievement(string unlockId) => ReportEachHandler(handler => handler.ReportUnlockedAchievement(new(unlockId)));

    public void ReportSendInvite() => ReportEachHandler(handler => handler.ReportSendInvite());

    public void ReportJoinUnion() => ReportEachHandler(handler => handler.ReportJoinUnion());

    public void ReportPayFailed(string errorCode) => ReportEachHandler(handler => handler.ReportPayFailed(new(Uid, errorCode)));

    public void ReportSendMessenger() => ReportEachHandler(handler => handler.ReportSendMessenger());

    public void ReportSystemShare() => ReportEachHandler(handler => handler.ReportSystemShare());

    public void ReportPassIsland(int islandId) => ReportEachHandler(handler => handler.ReportPassIsland(new(Uid, islandId)));

    public void ReportOpenStoreUI() => ReportEachHandler(handler => handler.ReportOpenStoreUI());

    public void ReportRewardedAdFinish() => ReportEachHandler(handler => handler.ReportRewardedAdFinish());

    public void ReportInterstitialAdFinish() => ReportEachHandler(handler => handler.ReportInterstitialAdFinish());

    /// <param name="starNum">The new total.</param>
    public void ReportGainStar(int starNum) => ReportEachHandler(handler => handler.ReportGainStar(new(starNum)));

    public void ReportAttack(int attackType) => ReportEachHandler(handler => handler.ReportAttack(new(AttackTargetType.GetTypeString(attackType))));

    public void ReportUpgradeMine() => ReportEachHandler(handler => handler.ReportUpgradeMine());

    public void ReportUsePet(int petId) => ReportEachHandler(handler => handler.ReportUsePet(new(petId)));

    public void ReportSendChat(int roomType) => ReportEachHandler(handler => handler.ReportSendChat(new((MyChatMgr.RoomType)roomType)));

    public void ReportSendEnergy(int sendCount) => ReportEachHandler(handler => handler.ReportSendEnergy(new(sendCount)));

    public void ReportOpenGuardCardUI() => ReportEachHandler(handler => handler.ReportOpenGuardCardUI());

    public void ReportCheckMap() => ReportEachHandler(handler => handler.ReportCheckMap());

    public void ReportCompleteGuardCard(int groupId) => ReportEachHandler(handler => handler.ReportCompleteGuardCard(new(groupId)));

    public void ReportBuyGuardCardBox(ShopListItem item) =>
        ReportEachHandler(handler => handler.ReportBuyGuardCardBox(new(item.pid, item.RewardDetail.SubKey)));

    public void ReportEarnVirtualCurrency(ValueChangedInfo info) =>
        ReportEachHandler(handler => handler.ReportEarnVirtualCurrency(new(info.Type, info.TargetValue - info.OriginValue)));

    public void ReportSpendVirtualCurrency(ValueChangedInfo info) =>
        ReportEachHandler(handler => handler.ReportSpendVirtualCurrency(new(info.Type, info.OriginValue - info.TargetValue)));

    public void ReportEachHandler(Action<TrackerReportHandlerBase> reportCall)
    {
        for (int i = 0, count = _handlerList.Count; i < count; i++) reportCall(_handlerList[i]);
    }

    protected override void OnAwake()
    {
        _handlerList.Add(new TrackerReportHandlerAnalytics(DesktopAnalytics.Instance));
        _listeners.On(EventNames.NewIsland, OnNewIsland);
        _listeners.On<ShopListItem>(EventNames.TradeGoodsSucc, OnTradeSuccess);
        _listeners.On<ValueChangedInfo>(EventNames.BeforePropertyChanged, OnBeforePropertyChange);
    }

    protected override void OnDestroy() => _listeners.Clear();

    // The tutorial's voyage is told of when the server knows of it, too.
    private void OnNewIsland()
    {
        if (!Global.userData.IsOnNoviceGuide) ReportPassIsland(Global.islandData.islandId);
    }

    private void OnTradeSuccess(ShopListItem item)
    {
        if (item.buyType is ShopType.GuardCardBoxMoney or ShopType.GuardCardBoxDiamond) ReportBuyGuardCardBox(item);
    }

    private void OnBeforePropertyChange(ValueChangedInfo info)
    {
        if (info.Type is not (PropertyNames.Money or PropertyNames.Diamond or PropertyNames.Energy)) return;
        if (info.OriginValue < info.TargetValue) ReportEarnVirtualCurrency(info);
        else if (info.TargetValue < info.OriginValue) ReportSpendVirtualCurrency(info);
    }
}
