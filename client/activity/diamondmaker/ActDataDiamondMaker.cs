namespace Tidewarden.Client;

[ActivityRecord(ActivityName.DiamondMaker)]
public sealed class ActDataDiamondMaker : ActivityData
{
    public ActDataDiamondMaker(JsonNode? json) : base(json)
    {
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.DiamondMaker, ReportEntranceClickModuleID.DiamondMaker);
        DiamondMakerMgr.Instance.ParseConfig(json);
    }
}
