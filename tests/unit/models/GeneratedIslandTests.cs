namespace Tidewarden.UnitTests;

public sealed class GeneratedIslandTests : ContentTest
{
    [Fact]
    public void Every_island_of_the_table_has_all_that_the_game_asks_for()
    {
        Camera camera = Load<Template>("Gallery/IslandView").Instantiate().GetBelow<Camera>()!;
        foreach (pb.PlanetConfig row in ConfigCenterMgr.Instance.GetConfig<pb.PlanetConfigAry>("Planet.bytes")!.Ary)
        {
            Archive island = Open($"island_{row.PlanetId}"), cards = Open($"ui_island_{row.PlanetId}");
            IslandConfig config = island.Load<IslandConfig>("Config")!;
            Assert.NotEqual("", Language.GetText($"IslandConf.IslandName.{row.PlanetId}"));
            Assert.NotNull(island.Load<Texture>("role"));
            Assert.NotNull(island.Load<Texture>("roleLight"));
            Assert.Empty(island.Load<Template>("Land")!.Check());

            for (int slot = 0; slot < row.BuildingNum; slot++)
            {
                for (int level = 1; level <= row.BuildingLength; level++)
                {
                    Assert.NotNull(cards.Load<Sprite>($"{slot + 1}_{level}_0"));
                    Assert.True(island.Contains($"{slot + 1}_{level}_0") && island.Contains($"{slot + 1}_{level}_1"));
                }

                // The largest form stands around its anchor, in sight between the top bar and the build panel, under its attack button.
                Node building = island.Load<Template>($"{slot + 1}_{row.BuildingLength}_0")!.Instantiate();
                Vector3[] points =
                    [.. building.Get<MeshRenderer>()!.Mesh!.Vertices.ToArray().Select(vertex => camera.WorldToScreen(vertex.Position))];
                Box shown = Box.Between(points.Aggregate(Vector3.Min).XY(), points.Aggregate(Vector3.Max).XY());
                string which = $"building {slot + 1} of island {row.PlanetId} at {shown}";
                Assert.True(shown.Min.X > 0 && shown.Max.X < Screen.Width && shown.Min.Y > 410 && shown.Max.Y < 1070, which);
                Assert.True(shown.Contains(camera.WorldToScreen(config.build[slot]).XY()), which);
                Assert.True(shown.Contains(config.attackSelect[slot].XY() + Screen.Size / 2), which);
                building.DestroyNow();
            }

            island.Unload(assetsToo: true);
            cards.Unload(assetsToo: true);
        }
    }

    private static Archive Open(string name)
    {
        AssetBundleOperation load = AssetBundleManager.Load(name);
        StepUntil(() => load.IsDone);
        return load.Bundle ?? throw new InvalidOperationException($"There is no archive {name}");
    }
}
