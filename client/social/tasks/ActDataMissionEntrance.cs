namespace Tidewarden.Client;

/// <summary>The way into the task center. It is there while the center is not empty.</summary>
[ActivityRecord(ActivityName.MissionEntrance)]
public sealed class ActDataMissionEntrance : ActivityData
{
    public ActDataMissionEntrance(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.taskCenter, ReportEntranceClickModuleID.taskCenter);

    public override bool IsShowAble() => !HasRunOut && ActivityCenterMgr.Instance.IsAnyActivityShowOnPosition(ActivityPosition.MissionPanel);

    public override bool IsShowNotice() => ActivityCenterMgr.Instance.IsEntryRedPoint(ActivityPosition.MissionPanel);
}
