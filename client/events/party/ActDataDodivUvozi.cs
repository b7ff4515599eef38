namespace Tidewarden.Client;

/// <summary>The hamster's party in the list of activities.</summary>
[ActivityRecord(ActivityName.DodivUvozi)]
public sealed class ActDataDodivUvozi : ActivityData
{
    public ActDataDodivUvozi(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.DodivUvozi, ReportEntranceClickModuleID.DodivUvozi);

    public override void OnInitData() => RazurLotteryMgr.Instance.InitMgr(this);

    public override bool IsShowNotice() => RazurLotteryMgr.Instance.CanShowRedDot;
}
