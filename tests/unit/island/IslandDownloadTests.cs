using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class IslandDownloadTests : PlayTest
{
    // What is fetched ahead meets the stopped host too, and the payments ask it now and then.
    public IslandDownloadTests() =>
        Play.SignIn().AllowError("island_9").AllowError("Connection refused").AllowError("Load config fail").AllowError("paypackage/");

    [Fact]
    public void A_target_is_asked_for_again_until_the_host_is_back()
    {
        Play.StopServer();
        int reports = 0;
        Routine load = CoroutineProxy.Start(new Node("Loader").Add<IslandLoader>().LoadAsset(9, _ => reports++));
        Play.Seconds(10);
        Assert.False(load.IsDone);

        _ = Play.Server;
        Play.Until(() => load.IsDone, () => "the island has not come");

        Assert.True(IslandLoader.IsIslandLoaded(9));
        Assert.Equal(1, AssetBundleManager.GetReferencedCount("island_9"));
        Assert.True(reports > 0);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Loading_both_archives_ends_either_way_and_says_how(bool hostIsUp)
    {
        if (!hostIsUp) Play.StopServer();

        float progress = 0;
        var loader = new IslandAssetsLoader(9, share => progress = share);

        Play.Until(() => ((IOperation)loader).IsDone, () => "the loader still waits");

        Assert.True(loader.NeedDownload);
        Assert.Equal(hostIsUp, loader.Error == "");
        Assert.Equal(hostIsUp, progress == 1);
    }
}
