namespace Tidewarden.Client;

[ActivityRecord(ActivityName.ScratchCard)]
public sealed class ActDataScratchCard : ActivityData
{
    public ActDataScratchCard(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.ScratchCard, ReportEntranceClickModuleID.ScratchCard);

    public override void OnInitData() => ScratchCardMgr.Instance.InitMgr(this);

    /// <summary>Every day until the player has looked, and then while there is something to scratch.</summary>
    public override bool IsShowNotice() => !ActivityCenterMgr.Instance.HasCheckDetailToday(Id) || ScratchCardMgr.Instance.CanShowRedNotice();
}
