namespace Tidewarden.Client;

/// <summary>For trying an island's models: each press shows all of the player's buildings in their next form, whole and damaged in turn.</summary>
public sealed class CheckIsland : Component
{
    public const int BuildingNum = 5;

    private const int Forms = 10;

    [Bound] public Button? islandButton;
    [Bound] public Button buildingButton = null!;

    public int level;
    public Island island = null!;
    public IslandData islandData = null!;

    protected override void Start()
    {
        island = Global.selfIsland!;
        islandData = island.Data!;
        islandData.islandId = 0;
        islandData.buildingDataList.Clear();
        for (int slot = 0; slot < BuildingNum; slot++) islandData.buildingDataList.Add(new IslandBuildingData());
        buildingButton.Clicked += ShowNextForm;
    }

    private void ShowNextForm()
    {
        level = (level >= Forms ? 0 : level) + 1;
        foreach (IslandBuildingData building in islandData.buildingDataList)
        {
            building.level = (level + 1) / 2;
            building.hp = level % 2 == 1 ? 1 : 0.5f;
        }

        Run(island.CreatIsland());
    }
}
