using System.Text.Json.Nodes;

namespace Tidewarden.UnitTests;

public sealed class IslandViewTests : ContentTest
{
    private readonly Island _island;

    public IslandViewTests()
    {
        Global.userData.maxIslandId = 30;
        Global.islandConfigs.SetupConfig();
        _island = new Node("Island") { Position = MainSceneLayout.Home }.Add<Island>();
    }

    private string Standing => string.Join(' ', _island.Node.Children.Select(child => child.Name).Order(StringComparer.Ordinal));

    [Fact]
    public void Each_slot_shows_its_state_at_its_place()
    {
        Build(1, "4 4:0.4 4:0 0 0:0.5");

        Assert.Equal("1_4_0 2_4_1 3_4_2 5_0_1 BuildingDamage Land", Standing);
        Assert.Equal(Island.GetBuildConfig(1, 0), _island.GetBuilding(0)!.LocalPosition);
        Assert.NotEqual(Vector3.Zero, Island.GetBuildConfig(1, 0));
        Assert.Equal(Island.GetDamageConfig(1, 1), _island.Node.Find("BuildingDamage")!.LocalPosition);
        Assert.Equal(Island.GetDestroyConfig(1, 2)!.Value.position, _island.GetBuilding(2)!.LocalPosition);
        Vector3 authored = Island.LoadModel(1, "1_4_0")!.Instantiate().LocalPosition;
        Assert.True(Vector3.Distance(MainSceneLayout.Home + authored, _island.GetBuilding(0)!.Children[0].Position) < 0.001f);
    }

    [Fact]
    public void Every_island_has_its_land_and_a_ruin_for_each_site()
    {
        for (int id = 1; id <= Global.islandConfigs.MaxPlanetConfId; id++)
        {
            Build(id, "5 4:0.5 1 1:0.5 0:0");
            Assert.Equal("1_5_0 2_4_1 3_1_0 4_1_1 5_0_2 BuildingDamage BuildingDamage Land", Standing);
            Assert.All(Enumerable.Range(0, Island.BuildingCount), slot => Assert.NotNull(Island.GetDestroyConfig(id, slot)));
            _island.Data = null;
            AssetBundleManager.Unload($"island_{id}");
            AssetBundleManager.Unload($"ui_island_{id}");
        }
    }

    [Fact]
    public void An_update_rebuilds_only_what_has_changed_and_no_site_is_empty_meanwhile()
    {
        IslandData data = Build(1, "1 2 3 4 2:0.5");
        Node? first = _island.GetBuilding(0);
        data.SetBuildingStatus(4, 3, IslandBuildingStatus.Undamage);

        Routine update = Routines.RunKept(_island.UpdateBuildings());
        StepUntil(() => Assert.IsType<Node>(_island.GetBuilding(4)) is not null && update.IsDone);

        Assert.Same(first, _island.GetBuilding(0));
        Assert.Equal("1_1_0 2_2_0 3_3_0 4_4_0 5_3_0 Land", Standing);
    }

    [Fact]
    public void A_building_that_is_to_grow_is_not_seen_before_it_does()
    {
        IslandData data = Build(1, "1");
        Node old = _island.GetBuilding(0)!;
        data.SetBuildingStatus(0, 2, IslandBuildingStatus.Undamage);
        Finish(_island.CreatBuilding(0, destroyOld: false));

        Assert.True(old.Active);
        Assert.Equal("1_2_0", _island.GetBuilding(0)!.Name);
        Assert.False(_island.GetBuilding(0)!.Active);
    }

    [Fact]
    public void A_new_record_ends_the_creation_of_the_one_before()
    {
        Build(1, "0");
        _island.Data = IslandDataTests.Own(1, "5 5 5 5 5");
        Routine first = Routines.RunKept(_island.CreatIsland());
        StepUntil(() => _island.GetBuilding(1) is not null);

        _island.Data = new IslandData(JsonNode.Parse("""{"planet":{"cur_planet":1,"building":[{"lv":1}]}}"""));
        Finish(_island.CreatIsland());

        Assert.True(first.IsDone);
        Assert.Equal("1_1_0 Land", Standing);
    }

    [Fact]
    public void An_island_that_nobody_has_loaded_loads_itself_and_a_missing_model_leaves_its_site_empty()
    {
        _island.Data = IslandDataTests.Own(9, "1 6");
        Finish(_island.CreatIsland());
        Assert.Equal("1_1_0 Land", Standing);
        Assert.Collection(TakeErrors(), error => Assert.Contains("not loaded", error), error => Assert.Contains("9 has no 2_6_0", error));
    }

    [Fact]
    public void Rising_waits_for_the_sinking_and_a_hide_without_animation_cuts_it_short()
    {
        float home = MainSceneLayout.Home.Y;
        Global.gameStatus = GameStatus.Playing;
        _island.HideEffectActive = true;
        Routines.RunKept(_island.Hide(true));
        Routine rise = Routines.RunKept(_island.Show(true));

        StepUntil(() => Global.MainScene.Find("IslandEffects/IslandHideEffect") is { Active: true });
        Assert.Null(Global.MainScene.Find("IslandEffects/IslandShowEffect"));
        StepUntil(() => _island.Node.Position.Y < home - 4.7f);
        StepUntil(() => _island.Node.Position.Y > home - 2);
        Assert.True(Global.MainScene.Find("IslandEffects/IslandShowEffect")?.Active);

        Finish(_island.Hide(false));
        StepUntil(() => rise.IsDone, 0.1);
        Assert.Equal(home - 5, _island.Node.Position.Y, 0.001f);
    }

    [Fact]
    public void The_loader_of_targets_holds_the_island_before_and_no_more()
    {
        var loader = new Node("Loader").Add<IslandLoader>();
        string HeldAfter(int id)
        {
            Finish(loader.LoadAsset(id, null));
            return Held();
        }

        Assert.Equal(["100", "110", "011", "011", "110"], [HeldAfter(5), HeldAfter(6), HeldAfter(7), HeldAfter(6), HeldAfter(5)]);
        loader.Unload();
        Assert.Equal("000", Held());

        static string Held() => string.Concat(Enumerable.Range(5, 3).Select(id => AssetBundleManager.GetReferencedCount($"island_{id}")));
    }

    [Fact]
    public void A_target_keeps_an_island_that_somebody_else_had_loaded()
    {
        IslandLoader[] loaders = [new Node("Login page").Add<IslandLoader>(), new Node("Target").Add<IslandLoader>()];
        foreach (IslandLoader loader in loaders) Finish(loader.LoadAsset(5, null));
        loaders[0].Unload();
        Assert.Equal(1, AssetBundleManager.GetReferencedCount("island_5"));
    }

    [Fact]
    public void The_download_mark_shows_only_after_a_while()
    {
        var mark = Show("Common/IslandLoading").Require<IslandLoading>();
        bool ShowsAfter(float seconds)
        {
            double end = Clock.Uptime + seconds;
            while (Clock.Uptime < end)
            {
                mark.Show(0.427f);
                World.Step();
            }

            return mark.Node.Find("Loading")!.ActiveInTree;
        }

        Assert.False(ShowsAfter(0.5f));
        mark.Hide();
        Assert.False(ShowsAfter(0.5f));
        Assert.True(ShowsAfter(0.5f));
        Assert.Equal("42%", mark.Node.Require<Text>("Percent").Value);
    }

    private IslandData Build(int id, string buildings)
    {
        IOperation archives = new IslandAssetsLoader(id, null);
        StepUntil(() => archives.IsDone);
        IslandData data = IslandDataTests.Own(id, buildings);
        _island.Data = data;
        Finish(_island.CreatIsland());
        return data;
    }
}
