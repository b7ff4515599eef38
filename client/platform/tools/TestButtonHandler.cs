namespace Tidewarden.Client;

public enum TestButtonType { Build, Repair }

/// <summary>Makes its button raise or repair a building, in the client alone.</summary>
public sealed class TestButtonHandler : Component
{
    public int index;
    public TestButtonType type;

    protected override void Awake() => Node.Require<Button>().Clicked += OnClick;

    private void OnClick()
    {
        if (Global.gameStatus != GameStatus.Playing || type is not (TestButtonType.Build or TestButtonType.Repair)) return;
        IslandBuildingData building = Global.islandData.buildingDataList[index];
        if (type == TestButtonType.Build)
        {
            bool canRise = building.level < Global.islandData.config?.BuildingMaxLevel;
            if (!canRise) return;
            building.level++;
        }

        building.hp = 1;
        EventCenter.Invoke(EventNames.Build, new BuildMgr.ShowBuildInfo(index, IsShowStar: true));
    }
}
