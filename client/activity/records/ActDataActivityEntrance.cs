namespace Tidewarden.Client;

/// <summary>The way into the activity panel. It is there while the panel is not empty, and shows the marks of what is in it.</summary>
[ActivityRecord(ActivityName.ActivityEntrance)]
public sealed class ActDataActivityEntrance : ActivityData
{
    public ActDataActivityEntrance(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.action, ReportEntranceClickModuleID.action);

    public override bool IsShowNewFlagOnMainEntrance => ActivityCenterMgr.Instance.IsEntryShowNewFlag(ActivityPosition.ActivityPanel);

    public override bool IsShowAble() => !HasRunOut && ActivityCenterMgr.Instance.IsAnyActivityShowOnPosition(ActivityPosition.ActivityPanel);

    public override bool IsShowNotice() => ActivityCenterMgr.Instance.IsEntryRedPoint(ActivityPosition.ActivityPanel);
}
