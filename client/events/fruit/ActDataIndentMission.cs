namespace Tidewarden.Client;

/// <summary>The fruit orders' entry in the list of activities.</summary>
[ActivityRecord(ActivityName.IndentMission)]
public sealed class ActDataIndentMission : ActivityData
{
    public ActDataIndentMission(JsonNode? json) : base(json) => ReportModuleID = ReportSecondaryModuleID.IndentMission;

    public override bool IsShowNotice() => IndentMissionMgr.Instance.IsShowNotice;
}
