namespace Tidewarden.Client;

/// <summary>The slingshot in the list of activities.</summary>
[ActivityRecord(ActivityName.VadedIvor)]
public sealed class ActDataVadedIvor : ActivityData
{
    public ActDataVadedIvor(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.slingshot, ReportEntranceClickModuleID.slingshot);

    public override bool IsShowNotice() => VadedIvorContext.Instance.Data.IsRedPointEntry();
}
