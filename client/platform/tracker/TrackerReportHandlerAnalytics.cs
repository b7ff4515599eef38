using System.Globalization;
using static Tidewarden.Client.AnalyticsNames;

namespace Tidewarden.Client;

/// <summary>Writes the game's milestones as events of the analytics service.</summary>
public sealed class TrackerReportHandlerAnalytics : TrackerReportHandlerBase
{
    private readonly IAnalyticsSdk _sdk;

    public TrackerReportHandlerAnalytics(IAnalyticsSdk sdk)
    {
        _sdk = sdk;
        sdk.SetCollectionEnabled(true);
    }

    public override void ReportCompletedRegistration(CompletedRegistrationParam param)
    {
        SetUser(param.uid);
        _sdk.LogEvent(GameAdEventName.CompletedRegistration);
    }

    public override void ReportLogin(LoginParam param)
    {
        SetUser(param.uid);
        _sdk.LogEvent(Login, ("LoginType", param.loginType));
    }

    public override void ReportRetention(RetentionParam param) => _sdk.LogEvent(GameAdEventName.Retention, ("DayNum", param.dayNum));

    public override void ReportStartedTutorial() => _sdk.LogEvent(TutorialBegin);

    public override void ReportCompletedTutorial() => _sdk.LogEvent(TutorialComplete);

    public override void ReportUnlockedAchievement(UnlockedAchievementParam param) =>
        _sdk.LogEvent(UnlockAchievement, (AchievementId, param.unlockId));

    public override void ReportSendInvite() => _sdk.LogEvent(GameAdEventName.Invite);

    public override void ReportJoinUnion() => _sdk.LogEvent(JoinGroup);

    public override void ReportPayFailed(PayFailedParam param) =>
        _sdk.LogEvent(GameAdEventName.PayFailed, ("ErrorCode", param.errorCode), (Character, param.uid));

    public override void ReportSendMessenger() => _sdk.LogEvent(GameAdEventName.Messenger);

    public override void ReportSystemShare() => _sdk.LogEvent(GameAdEventName.SystemShare);

    public override void ReportPassIsland(PassIslandParam param) => _sdk.LogEvent(LevelUp, (Character, param.uid), (Level, param.islandId));

    public override void ReportOpenStoreUI() => _sdk.LogEvent(GameAdEventName.OpenStoreUI);

    public override void ReportRewardedAdFinish() => _sdk.LogEvent(GameAdEventName.RewardedAdFinish);

    public override void ReportInterstitialAdFinish() => _sdk.LogEvent(GameAdEventName.InterstitialAdFinish);

    public override void ReportGainStar(GainStarParam param)
    {
        if (param.starNum is 55 or 90 or 105 or 120)
            _sdk.LogEvent(GameAdEventName.GainStar, ("StarNum", param.starNum));
    }

    public override void ReportAttack(AttackParam param) => _sdk.LogEvent(GameAdEventName.Attack, ("Type", param.attackType));

    public override void ReportUpgradeMine() => _sdk.LogEvent(GameAdEventName.UpgradeMine);

    public override void ReportUsePet(UsePetParam param) => _sdk.LogEvent(GameAdEventName.UsePet, ("PetId", param.petId));

    public override void ReportSendChat(SendChatParam param) => _sdk.LogEvent(GameAdEventName.SendChat, ("Type", param.roomType.ToString()));

    public override void ReportSendEnergy(SendEnergyParam param) => _sdk.LogEvent(GameAdEventName.SendEnergy, ("SendCount", param.sendCount));

    public override void ReportOpenGuardCardUI() => _sdk.LogEvent(GameAdEventName.OpenGuardCardUI);

    public override void ReportCheckMap() => _sdk.LogEvent(GameAdEventName.CheckMap);

    public override void ReportCompleteGuardCard(CompleteGuardCardParam param) =>
        _sdk.LogEvent(GameAdEventName.CompleteGuardCard, ("GroupId", param.groupId));

    public override void ReportBuyGuardCardBox(BuyGuardCardBoxParam param) =>
        _sdk.LogEvent(GameAdEventName.BuyGuardCardBox, (ItemId, param.pid), (ItemCategory, param.subKey));

    public override void ReportEarnVirtualCurrency(EarnVirtualCurrencyParam param) =>
        _sdk.LogEvent(EarnVirtualCurrency, (Value, param.value), (VirtualCurrencyName, param.name));

    public override void ReportSpendVirtualCurrency(SpendVirtualCurrencyParam param) =>
        _sdk.LogEvent(SpendVirtualCurrency, (Value, param.value), (VirtualCurrencyName, param.name));

    private void SetUser(int uid) => _sdk.SetUserId(uid.ToString(CultureInfo.InvariantCulture));
}
