namespace Tidewarden.Client;

/// <summary>The rush event in the list of activities. It shows on the islands of its range, while it has time left.</summary>
[ActivityRecord(ActivityName.PlanetUpgrade)]
public sealed class ActDataPlanetUpgrade : ActivityData
{
    public ActDataPlanetUpgrade(JsonNode? json) : base(json)
    {
        ClickModuleID = ReportEntranceClickModuleID.PlanetUpgrade;
        PlanetUpgradeMgr.Instance.RequestData();
    }

    public override bool IsShowAble() => PlanetUpgradeMgr.Instance is { IslandLegal: true, IsTimeOver: false };
}
