namespace Tidewarden.Client;

[ActivityRecord(ActivityName.DiamondMaker)]
public sealed class ActDataDiamondMaker : ActivityData
{
    public ActDataDiamondMaker(JsonNode? json) : base(json)
    {
        ReportModuleID = ReportSecondaryModuleID.DiamondMaker;
        ClickModuleID = ReportEntranceClickModuleID.DiamondMaker;
        DiamondMakerMgr.Instance.ParseConfig(json);
    }

    public override void OnInitData() => DiamondMakerMgr.Instance.ForgetAnswer();
}
