namespace Tidewarden.UnitTests;

public sealed class UnreadyAssetTests : HostTest
{
    [Fact]
    public void An_asset_whose_preparation_throws_holds_up_no_load_and_no_other_asset()
    {
        PublishArchives("a", "b");
        Files["a"] = Zip(("x/first.unready", "throws"), ("x/second.unready", ""));
        AssetBundleOperation load = AssetBundleManager.Load("a"), next = AssetBundleManager.Load("b");
        World.StepFrames(20);
        Assert.Equal((false, true), (load.IsDone, next.IsDone));

        Archives.Find<Unready>("x/second")!.IsReady = true;
        World.Step();
        Assert.NotNull(load.Bundle);
    }

    [Fact]
    public void Another_players_island_is_not_loaded_until_it_is_prepared()
    {
        PublishArchives("island_9");
        Files["island_9"] = Zip(("x/land.unready", ""));
        Routine load = CoroutineProxy.Start(Make<IslandLoader>().LoadAsset(9, null));
        World.StepFrames(20);
        Assert.False(load.IsDone);

        Archives.Find<Unready>("x/land")!.IsReady = true;
        World.Step();
        Assert.True(load.IsDone);
    }

    [Asset(".unready")]
    public sealed class Unready(bool throws) : IPreparable
    {
        public bool IsReady { get; set; }

        public static Unready Read(AssetFile file) => new(file.Text == "throws");

        public bool Prepare() => throws ? throw new InvalidOperationException("It cannot be prepared") : IsReady;
    }
}
