namespace Tidewarden.UnitTests;

public sealed class ArchiveLoadingTests : HostTest
{
    public ArchiveLoadingTests()
    {
        PublishArchives("a", "b", "c", "d", "e", "f", "g", "user");
        AssetBundleManager.Loader.Manifest = ArchiveManifest.Read(new AssetFile("manifest", Utf8("user a b\n"), Archives.Source));
        Make<GameAssets>();
    }

    [Fact]
    public void An_archive_waits_for_what_it_needs_and_goes_with_its_last_reference()
    {
        byte[] late = Files["b"]!;
        Files["b"] = null;
        AssetBundleOperation first = AssetBundleManager.Load("user");
        AssetBundleOperation second = AssetBundleManager.Load("user");
        World.StepFrames(10);
        Assert.Equal(2 / 3f, first.Progress);
        Assert.Null(AssetBundleManager.GetLoaded("user"));
        Network.Answer(Network.Requests[^1], new WebAnswer(200, late));
        StepUntil(() => first.IsDone);
        Assert.Same(first.Bundle, second.Bundle);
        Assert.Equal(["user", "a", "b"], Asked);

        Archive needed = AssetBundleManager.GetLoaded("a")!;
        AssetBundleManager.Unload("user");
        Assert.True(first.Bundle!.IsOpen);
        AssetBundleManager.Unload("user");
        Assert.Equal((false, true), (first.Bundle.IsOpen, needed.IsOpen));
        Assert.Same(needed, Loaded("a").Bundle);

        AssetBundleManager.Unload("user"); // one too many
        Assert.Equal(1, AssetBundleManager.GetReferencedCount("a"));
        AssetBundleManager.Unload("a");
        World.StepFrames(2 * 23);
        Assert.False(needed.IsOpen);
    }

    [Fact]
    public void A_failed_dependency_fails_its_user_and_a_missing_address_is_not_remembered()
    {
        Files.Remove("b");
        Assert.Equal("HTTPErrorCode:404", Loaded("user").Error);
        Assert.Equal("Url is empty", Loaded("unknown").Error);
        TakeErrors();
        PublishArchives("b", "unknown");
        Assert.NotNull(Loaded("user").Bundle);
        Assert.NotNull(Loaded("unknown").Bundle);
    }

    [Fact]
    public void The_seventh_download_waits_for_a_place()
    {
        foreach (string name in (string[])["a", "b", "c", "d", "e", "f", "g"])
        {
            Files[name] = null;
            AssetBundleManager.Load(name);
        }
        World.StepFrames(10);
        Assert.Equal(6, Asked.Length);
        Network.Answer(Network.Requests[2], new WebAnswer(200, Zip()));
        World.StepFrames(5);
        Assert.Equal("g", Asked[^1]);
    }

    [Theory]
    [InlineData(0, 10.5)]
    [InlineData(40, 5.5)]
    public void A_download_that_stands_still_is_tried_three_times(int percent, double secondsToRetry)
    {
        AssetBundleLoader.ProgressTimeout = 5;
        Files["a"] = null;
        AssetBundleOperation load = AssetBundleManager.Load("a");
        Network.Requests[0].ReportProgress(percent, 100);
        StepUntil(() => Asked.Length == 2);
        Assert.Equal(secondsToRetry, Time.Now, 0.1);
        StepUntil(() => load.IsDone);
        Assert.Equal("Load Idle", load.Error);
        Assert.Equal(3, Asked.Length);
        Assert.Equal(0, Web.InFlight);
        AssertLogged("Idle while loading");
    }

    [Theory]
    [InlineData("Sync/Sync_Island/Splash", "assets/sync/sync_island", true)]
    [InlineData("Common/TopTip/TopTip", "assets/common", true)]
    [InlineData("DynamicModules/Pet/Prefabs/X", "pet_prefabs", false)]
    [InlineData("Archives/island_3/Land", "island_3", false)]
    [InlineData("UI/UIMenu", "assets/ui", false)]
    public void A_path_names_its_archive(string path, string archive, bool sync)
    {
        Assert.Equal(archive, AssetPath.Parse(path)?.Archive);
        Assert.Equal(sync, GameAssets.AllowSyncLoad(path, archive));
    }

    [Fact]
    public void A_failed_request_starts_anew_with_one_reference_on_its_archive()
    {
        Files.Remove("a");
        GameAssetRequest request = GameAssets.LoadAsync<Template>("DynamicModules/a/Thing");
        World.StepFrames(5); // nobody waits for it
        PublishArchives("a");
        Assert.Same(request, GameAssets.LoadAsync<Template>("DynamicModules/a/Thing"));
        AssertLogged("Load fail: DynamicModules/a/Thing");
        StepUntil(() => request.IsDone);
        Assert.Equal((null, 1), (request.Error, AssetBundleManager.GetReferencedCount("a")));
    }

    [Fact]
    public void Assets_that_arrive_together_are_spread_over_frames_when_reading_takes_long()
    {
        List<int> frames = [];
        Routines.RunKept(Use("DynamicModules/a/Thing"));
        Routines.RunKept(Use("DynamicModules/a/Other"));
        StepUntil(() => frames.Count == 2);
        Assert.Equal(frames[0] + 1, frames[1]);

        IEnumerator Use(string path)
        {
            yield return GameAssets.LoadAsync<Template>(path);
            frames.Add(Time.Frame);
            SteppedClock.Advance(0.003);
        }
    }

    [Fact]
    public void The_sweep_keeps_three_released_assets_for_ten_seconds_and_rests_during_a_login()
    {
        string[] names = ["c", "d", "e", "f"];
        Global.gameStatus = GameStatus.Loading;
        foreach (string name in names)
        {
            GameAssets.LoadAsync<Template>($"DynamicModules/{name}/Thing").Unload();
            World.StepFrames(37);
        }
        Assert.Equal([1, 1, 1, 1], names.Select(AssetBundleManager.GetReferencedCount));

        Global.gameStatus = GameStatus.Playing;
        World.StepSeconds(3);
        Assert.Equal([0, 1, 1, 1], names.Select(AssetBundleManager.GetReferencedCount));
        GameAssets.LoadAsync<Template>("DynamicModules/e/Thing");
        World.StepSeconds(10);
        Assert.Equal([0, 0, 1, 0], names.Select(AssetBundleManager.GetReferencedCount));
    }

    [Fact]
    public void A_proxy_loads_when_it_is_first_shown_and_appears_where_it_was_put()
    {
        var parent = new Node("Parent") { LocalPosition = new Vector3(5, 0, 0) };
        var proxy = new GameObjectProxy("DynamicModules/c/Thing") { position = new Vector3(1, 2, 3) };
        proxy.SetParent(parent);
        proxy.SetActive(false);
        Assert.Empty(Asked);
        proxy.SetActive(true);
        Finish(proxy.WaitforForLoad());
        Assert.Equal((parent, new Vector3(1, 2, 3)), (proxy.gameObject!.Parent, proxy.gameObject.Position));
    }
}
