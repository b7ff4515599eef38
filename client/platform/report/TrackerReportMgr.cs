using System.Runtime.CompilerServices;

namespace Tidewarden.Client;

/// <summary>Where features report milestones for analytics. No service stands behind it, so they go to the log.</summary>
public sealed class TrackerReportMgr : ComponentSingleton<TrackerReportMgr>
{
    public void ReportCompletedRegistration() => Note();
    public void ReportLogin() => Note();
    public void ReportRetention(int dayNum) => Note(dayNum);
    public void ReportStartedTutorial() => Note();
    public void ReportCompletedTutorial() => Note();
    public void ReportUnlockedAchievement(string unlockId) => Note(unlockId);
    public void ReportSendInvite() => Note();
    public void ReportJoinUnion() => Note();
    public void ReportPayFailed(string errorCode) => Note(errorCode);
    public void ReportSendMessenger() => Note();
    public void ReportSystemShare() => Note();
    public void ReportOpenStoreUI() => Note();
    public void ReportRewardedAdFinish() => Note();
    public void ReportInterstitialAdFinish() => Note();
    public void ReportGainStar(int starNum) => Note(starNum);
    public void ReportAttack(int attackType) => Note(attackType);
    public void ReportUpgradeMine() => Note();
    public void ReportSendChat(int roomType) => Note(roomType);
    public void ReportSendEnergy(int sendCount) => Note(sendCount);
    public void ReportOpenGuardCardUI() => Note();
    public void ReportCheckMap() => Note();
    public void ReportCompleteGuardCard(int groupId) => Note(groupId);

    private static void Note(object? detail = null, [CallerMemberName] string milestone = "") =>
        Debug.Log("[TrackerReportMgr] ", milestone, " ", detail);
}
