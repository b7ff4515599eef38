namespace Tidewarden.Client;

[ActivityRecord(ActivityName.Pass)]
public sealed class ActDataPass : ActivityData
{
    public ActDataPass(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.Pass, ReportEntranceClickModuleID.Pass);

    public override void OnInitData() => PassMgr.Instance.InitMgr(this);

    public override bool IsShowNotice() => PassMgr.Instance.Data.HaveRewardToCliam();
}
