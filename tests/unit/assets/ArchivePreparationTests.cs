using System.Collections.Concurrent;

namespace Tidewarden.UnitTests;

public sealed class ArchivePreparationTests : HostTest
{
    public ArchivePreparationTests()
    {
        Probe.Reads.Clear();
        PublishArchives("user", "needed");
        AssetBundleManager.Loader.Manifest = ArchiveManifest.Read(new AssetFile("manifest", Utf8("user needed\n"), Archives.Source));
    }

    [Fact]
    public void Assets_are_read_once_by_another_thread_and_only_when_what_they_name_has_come()
    {
        Files["user"] = Zip(("x/first.probe", "y/second"));
        Files["needed"] = null;
        AssetBundleOperation load = AssetBundleManager.Load("user");
        World.StepFrames(10);
        Assert.Empty(Probe.Reads);

        Network.Answer(Network.Requests[^1], new WebAnswer(200, Zip(("y/second.probe", ""))));
        StepUntil(() => load.IsDone);
        Assert.Same(Archives.Find<Probe>("y/second"), load.Bundle!.Load<Probe>("first")!.Named);
        Assert.Equal(["x/first", "y/second"], Probe.Reads.Select(read => read.Name).Order());
        Assert.DoesNotContain(Probe.Reads, read => read.Thread == Environment.CurrentManagedThreadId);
    }

    [Fact]
    public void A_load_of_an_archive_waits_for_every_asset_of_it()
    {
        Files["user"] = Zip(("x/slow.probe", ""));
        AssetBundleOperation load = AssetBundleManager.Load("user");
        World.StepFrames(20);
        Assert.False(load.IsDone);

        Archives.Find<Probe>("x/slow")!.IsReady = true;
        World.Step();
        Assert.NotNull(load.Bundle);
    }

    [Fact]
    public void What_was_ready_once_is_not_waited_for_again_though_it_rests_before_the_others_are()
    {
        Files["user"] = Zip(("x/slow.probe", ""), ("x/slower.probe", ""));
        AssetBundleOperation load = AssetBundleManager.Load("user");
        World.StepFrames(20);
        foreach (string ready in new[] { "x/slow", "x/slower" })
        {
            Assert.False(load.IsDone);
            Archives.Find<Probe>(ready)!.IsReady = true;
            World.Step();
            Archives.Find<Probe>(ready)!.IsReady = false;
        }

        Assert.NotNull(load.Bundle);
    }

    [Fact]
    public void A_load_for_one_asset_reads_that_and_waits_for_what_it_names_elsewhere_and_for_nothing_else()
    {
        Files["user"] = Zip(("x/door.xml", """<template><Holder held="x/slow"/></template>"""), ("x/other.probe", ""));
        Files["needed"] = Zip(("x/slow.probe", ""), ("x/unnamed.probe", ""));
        AssetBundleOperation load = AssetBundleManager.LoadFor("user", typeof(Template), "door");
        World.StepFrames(20);
        Assert.False(load.IsDone);

        Archives.Find<Probe>("x/slow")!.IsReady = true;
        World.Step();
        Assert.NotNull(load.Bundle);
        Assert.Equal("x/slow", Assert.Single(Probe.Reads).Name);

        // Whoever comes for the whole archive still gets all of it.
        load = AssetBundleManager.Load("user");
        StepUntil(() => load.IsDone);
        Assert.Equal(["x/other", "x/slow"], Probe.Reads.Select(read => read.Name).Order());
    }

    [Fact]
    public void What_is_fetched_ahead_lies_on_the_device_unread_until_somebody_loads_it()
    {
        Files["user"] = Zip(("x/first.probe", ""));
        Global.gameStatus = GameStatus.Playing;
        Make<PreDownloadMgr>().Insert(new PreDownloadMgr.UnitermInfo_Bundle(9, PreDownloadMgr.BusinessType.Island, "user"));
        StepUntil(() => !AssetBundleManager.NeedDownload("user") && AssetBundleManager.GetReferencedCount("user") == 0);
        World.StepFrames(20);
        Assert.Empty(Probe.Reads);

        Assert.NotNull(Loaded("user").Bundle);
        Assert.Equal("x/first", Assert.Single(Probe.Reads).Name);
    }

    [Fact]
    public void A_load_that_is_given_back_while_it_waits_ends_without_an_archive()
    {
        Files["user"] = Zip(("x/slow.probe", ""));
        AssetBundleOperation load = AssetBundleManager.Load("user");
        World.StepFrames(20);
        AssetBundleManager.Unload("user");
        World.Step();
        Assert.Equal((true, null), (load.IsDone, load.Bundle));
    }

    [Fact]
    public void What_is_damaged_is_told_only_to_whoever_asks_for_it_and_only_once()
    {
        Files["user"] = Zip(("x/lost.probe", "nowhere"), ("x/cut.xml", "<template"), ("x/odd.xml", "<template><use kit='nothing'/></template>"));
        Archive archive = Loaded("user").Bundle!;
        Assert.Empty(TakeErrors());

        for (int i = 0; i < 2; i++) Assert.Null(archive.Load<Probe>("lost"));
        Assert.Contains("x/lost.probe cannot be read", Assert.Single(TakeErrors()));
        Assert.Null(archive.Load<Template>("odd"));
        Assert.Contains("kit/nothing", Assert.Single(TakeErrors()));
    }

    public sealed class Holder : Component
    {
        [Bound] public Probe? Held { get; set; }
    }

    /// <summary>An asset whose file holds the name of another probe, or nothing. One whose name begins with "slow" is ready only when a test says so.</summary>
    [Asset(".probe")]
    public sealed class Probe : IPreparable
    {
        public static ConcurrentQueue<(string Name, int Thread)> Reads { get; } = [];

        public Probe? Named { get; private init; }

        public bool IsReady { get; set; }

        public static Probe Read(AssetFile file)
        {
            Reads.Enqueue((file.Name, Environment.CurrentManagedThreadId));
            string other = file.Text;
            return new Probe
            {
                Named = other == "" ? null : file.Source.Find<Probe>(other) ?? throw new InvalidDataException($"there is no {other}"),
                IsReady = !file.Name.StartsWith("x/slow", StringComparison.Ordinal),
            };
        }

        public bool Prepare() => IsReady;
    }
}
