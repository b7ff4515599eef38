namespace Tidewarden.Client;

/// <summary>Has a red dot at the day's first login, until it is opened, and whenever a step can be claimed.</summary>
[ActivityRecord(InviteMgr.ActivityId)]
public sealed class ActDataInvite : ActivityData
{
    public ActDataInvite(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.actInvite, ReportEntranceClickModuleID.actInvite);

    public override bool IsShowAble() => !Global.IsAppVerify;

    public override bool IsShowNotice() =>
        (Global.userData.DailyFirstIn && !ActivityCenterMgr.Instance.HasCheckDetailToday(Id)) || InviteMgr.Instance.CanReward;

    public override void OnInitData() => CoroutineProxy.Start(InviteMgr.Instance.RequestInviteStepData());
}
