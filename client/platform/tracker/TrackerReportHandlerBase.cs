namespace Tidewarden.Client;

/// <summary>Turns the game's milestones into the calls of one analytics service. A handler overrides those that its service records.</summary>
public class TrackerReportHandlerBase
{
    public virtual void ReportCompletedRegistration(CompletedRegistrationParam param) { }
    public virtual void ReportLogin(LoginParam param) { }
    public virtual void ReportRetention(RetentionParam param) { }
    public virtual void ReportStartedTutorial() { }
    public virtual void ReportCompletedTutorial() { }
    public virtual void ReportUnlockedAchievement(UnlockedAchievementParam param) { }
    public virtual void ReportSendInvite() { }
    public virtual void ReportJoinUnion() { }
    public virtual void ReportPayFailed(PayFailedParam param) { }
    public virtual void ReportSendMessenger() { }
    public virtual void ReportSystemShare() { }
    public virtual void ReportPassIsland(PassIslandParam param) { }
    public virtual void ReportOpenStoreUI() { }
    public virtual void ReportRewardedAdFinish() { }
    public virtual void ReportInterstitialAdFinish() { }
    public virtual void ReportGainStar(GainStarParam param) { }
    public virtual void ReportAttack(AttackParam param) { }
    public virtual void ReportUpgradeMine() { }
    public virtual void ReportUsePet(UsePetParam param) { }
    public virtual void ReportSendChat(SendChatParam param) { }
    public virtual void ReportSendEnergy(SendEnergyParam param) { }
    public virtual void ReportOpenGuardCardUI() { }
    public virtual void ReportCheckMap() { }
    public virtual void ReportCompleteGuardCard(CompleteGuardCardParam param) { }
    public virtual void ReportBuyGuardCardBox(BuyGuardCardBoxParam param) { }
    public virtual void ReportEarnVirtualCurrency(EarnVirtualCurrencyParam param) { }
    public virtual void ReportSpendVirtualCurrency(SpendVirtualCurrencyParam param) { }

    public sealed record CompletedRegistrationParam(int uid);
    public sealed record LoginParam(string loginType, int uid);
    public sealed record RetentionParam(int dayNum);
    public sealed record UnlockedAchievementParam(string unlockId);
    public sealed record PayFailedParam(int uid, string errorCode);
    public sealed record PassIslandParam(int uid, int islandId);
    public sealed record GainStarParam(int starNum);
    public sealed record AttackParam(string attackType);
    public sealed record UsePetParam(int petId);
    public sealed record SendChatParam(MyChatMgr.RoomType roomType);
    public sealed record SendEnergyParam(int sendCount);
    public sealed record CompleteGuardCardParam(int groupId);
    public sealed record BuyGuardCardBoxParam(string pid, int subKey);
    public sealed record EarnVirtualCurrencyParam(string name, long value);
    public sealed record SpendVirtualCurrencyParam(string name, long value);
}
