namespace Tidewarden.Client;

[ActivityRecord(ActivityName.Recruitment)]
public sealed class ActDataRecruitment : ActivityData
{
    public ActDataRecruitment(JsonNode? json) : base(json)
    {
        ReportModuleID = ReportSecondaryModuleID.recruitment;
        ClickModuleID = ReportEntranceClickModuleID.recruitment;
        CoroutineProxy.Start(RecruitmentMgr.Instance.RequestData());
    }

    public override bool IsShowNotice() => (Global.userData.DailyFirstIn && !ActivityCenterMgr.Instance.HasCheckDetailToday(Id))
        || RecruitmentMgr.Instance.recruitData.HasActiveRecruitCardData;
}
