using System.Text.Json.Nodes;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

/// <summary>The loading of a start against the real content host, with all that can go wrong on the way.</summary>
public sealed class RealStartTests : HostTest
{
    private const string PublishedArchive = "skin_gallery";
    private const string PublishedPicture = "gallery-photo";
    private const string Guest = "Common.Platform.Abbreviation.Guest";

    private static readonly string[] AllPaths =
        ["cdn/config/gaeBytes", "cdn/config/Scene-", "cdn/i18n/English", "cdn/i18n/AssetBundleTable", "cdn/autoab", "cdn/images"];

    private readonly GameServer _server = GameServer.Start(ServerOptions.ForTests() with { People = 0 });
    private readonly JsonNode? _index = JsonUtils.ReadFromPath(Path.Combine(ContentFolders.Host, "index.json"));
    private readonly List<WebRequest> _requests = [];
    private string? _stalled;
    private long _freeBytes = long.MaxValue;

    public static TheoryData<string> Paths => [.. AllPaths];

    public static MatrixTheoryData<string, string> Faults => new(["drop 9", "hide 9", "refuse 9 1", "cut 9", "garble 9", "stall 1"], AllPaths);

    public override void Dispose()
    {
        _server.Dispose();
        base.Dispose();
    }

    [Fact]
    public void The_first_start_fetches_everything_and_the_second_nothing()
    {
        Assert.True(Start());
        Assert.Equal("Guest", Language.GetText(Guest));
        Assert.Equal(8, _requests.Count(request => request.Url.Contains("/config/")));
        Assert.Single(_requests, request => request.Url.Contains($"/autoab/AssetBundles/Android/{PublishedArchive}-"));
        Assert.DoesNotContain(_requests, request => request.Url.Contains("/Language-")); // the shipped table is the published one

        Assert.True(Start());
        Assert.Empty(_requests);
    }

    [Theory]
    [MemberData(nameof(Faults))]
    public void A_fault_on_the_way_leaves_a_usable_next_start(string fault, string path)
    {
        _server.Control.Run($"{fault} {path}");
        _stalled = fault.StartsWith("stall", StringComparison.Ordinal) ? path : null;
        Assert.Equal(_stalled is not (null or "cdn/images"), Start()); // the next attempt makes one stall good; a picture has only one
        Assert.NotEmpty(TakeErrors());

        _server.Control.Run("mend");
        _stalled = null;
        Assert.True(Start());
    }

    [Theory]
    [MemberData(nameof(Paths))]
    public void A_kill_with_half_of_a_body_received_leaves_a_usable_next_start(string path)
    {
        _server.Control.Run("stall 1 " + path);
        _stalled = path;
        Assert.False(Start(killed: () => _requests.Exists(request => request.Url.Contains(path) && request.Progress is > 0.4f and < 0.6f)));

        _stalled = null;
        Assert.True(Start());
        Assert.Single(_requests, request => request.Url.Contains(path));
    }

    [Theory]
    [InlineData("_webdl")]
    [InlineData("ConfigCenter")]
    [InlineData("")]
    public void Files_that_were_cut_on_the_device_are_fetched_again_in_the_same_start(string folder)
    {
        Assert.True(Start());
        foreach (string file in Directory.GetFiles(DataFolder.PathOf(folder), "*", SearchOption.AllDirectories))
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..^1]);

        Assert.True(Start());
        TakeErrors();
        Assert.True(Start());
        Assert.Empty(_requests);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.01)]
    [InlineData(0.1)]
    [InlineData(0.5)]
    [InlineData(0.99)]
    public void A_disk_that_runs_full_within_a_file_spoils_neither_this_start_nor_the_next(double share)
    {
        Assert.True(Start());
        _freeBytes = (long)((long.MaxValue - _freeBytes) * share);
        Wipe();
        Assert.True(Start());
        AssertLogged("No space left");
        Assert.Empty(Directory.GetFiles(DataFolder.Path, "*.tmp", SearchOption.AllDirectories));

        _freeBytes = long.MaxValue;
        Assert.True(Start());
    }

    [Fact]
    public void A_disk_that_takes_nothing_spoils_neither_this_start_nor_the_next()
    {
        string[] blocked = [DataFolder.PathOf(DownloadHelper.FolderName), DataFolder.PathOf(ConfigCenterMgr.ConfigFolderName)];
        foreach (string folder in blocked) File.WriteAllText(folder, "");
        Assert.True(Start());
        AssertLogged("Cache failed");

        foreach (string folder in blocked) File.Delete(folder);
        Assert.True(Start());
    }

    [Fact]
    public void A_start_that_ends_in_any_frame_leaves_a_usable_next_one_and_no_drafts()
    {
        Assert.True(Start());
        for (int frames = Time.Frame - 1; frames > 0; frames -= 4)
        {
            Wipe();
            Assert.False(Start(killed: () => Time.Frame >= frames));
            Assert.True(Start());
        }

        string draft = Path.Combine(DataFolder.Path, DownloadHelper.FolderName, "half.tmp");
        File.WriteAllText(draft, "half of a body");
        Assert.True(Start());
        Assert.False(File.Exists(draft));
    }

    [Fact]
    public void Switching_the_language_changes_the_texts_on_the_screen_and_lasts_over_a_restart()
    {
        Assert.True(Start());
        string label = $"""<template><Text style="title"/><Language key="{Guest}"/></template>""";
        Text shown = Template.Parse("Label", label, Archives.Source).Instantiate<Text>();
        Text overwritten = Template.Parse("Label", label, Archives.Source).Instantiate<Text>();
        overwritten.Value = "Marina";
        EventCenter.RemoveAll();

        LanguageController.Switch("German");
        World.Step();
        Assert.Equal(("Gast", "Marina"), (shown.Value, overwritten.Value));
        Finish(I18NManager.Instance.WaitForInitialized());
        Assert.Equal("German", I18NManager.Instance.GetCurrentLocalizedLanguage());
        Assert.Equal("de-DE", LanguageController.CurrentCultureInfo.Name);
        Assert.Equal(TextStyles.Current!.FindFont("display"), shown.Font);

        Assert.True(Start());
        Assert.Equal(("Gast", "de-DE"), (Language.GetText(Guest), LanguageController.GetCurrentServerLanguageKey()));
        Assert.Equal("de-DE", LanguageController.CurrentCultureInfo.Name);
    }

    [Theory]
    [InlineData("German", "-30%")]
    [InlineData("Chinese", "7折")]
    [InlineData("ChineseTraditional", "7折")]
    public void A_discount_is_told_as_the_language_does(string language, string discount)
    {
        Assert.True(Start());
        LanguageController.Switch(language);
        Finish(I18NManager.Instance.WaitForInitialized());
        Assert.Equal(discount, OfferTexts.Discount("UIShop.Tag.Discount", 0.3));
    }

    [Fact]
    public void A_language_that_cannot_be_fetched_has_its_shipped_texts_and_leaves_the_archives_within_reach()
    {
        Assert.True(Start());
        _server.Control.Run("hide 9 cdn/i18n/German");
        LanguageController.Switch("German");
        Finish(I18NManager.Instance.WaitForInitialized());
        AssertLogged("init failed");
        Assert.Equal("Gast", Language.GetText(Guest));
        Assert.NotNull(I18NManager.Instance.QueryDynamicAssetBundleName(PublishedArchive));
    }

    private static void Wipe()
    {
        foreach (string folder in Directory.GetDirectories(DataFolder.Path)) Directory.Delete(folder, recursive: true);
    }

    private void WriteWhatFits(string path, ReadOnlySpan<byte> bytes)
    {
        long left = Interlocked.Add(ref _freeBytes, -bytes.Length);
        File.WriteAllBytes(path, bytes[..(int)Math.Max(0, bytes.Length + Math.Min(0, left))]);
        if (left < 0) throw new IOException("No space left on device");
    }

    /// <summary>Whether a new run of the program gets its tables, its language, a published archive and a picture.</summary>
    private bool Start(Func<bool>? killed = null)
    {
        Restart();
        SafeFile.Disk = WriteWhatFits;
        _requests.Clear();
        Device.Facts = Device.Facts with { Language = "en" };
        Global.CdnUrl = Global.ConfigCdnUrl = _server.Address + "cdn/";
        Web.Transport = new Watched(_requests);
        Web.IsHeldBack = request =>
            _stalled is not null && request.DownloadedBytes > 0 && request == _requests.Find(first => first.Url.Contains(_stalled));

        var result = new CoroutineResult();
        Routine start = Routines.RunKept(Steps(result));
        StepUntil(() => start.IsDone || killed?.Invoke() == true, mostSeconds: 200);
        return result.result;
    }

    private IEnumerator Steps(CoroutineResult result)
    {
        ConfigCenterMgr tables = Make<ConfigCenterMgr>();
        LanguageController.Initialize();
        yield return Global.Assets.PreloadOnStartup();
        yield return tables.InitAndPreLoad(_index);
        if (!tables.IsPreLoadSuccess) yield break;
        yield return I18NManager.Instance.InitializeWithConfigCenter();
        if (!I18NManager.Instance.IsInitedSuccess) yield break;
        AssetBundleOperation load = AssetBundleManager.Load(PublishedArchive);
        yield return load;
        if (load.Bundle?.Load<Sprite>("banner") is null) yield break;
        Texture? photo = null;
        yield return DownloadHelper.DownloadTexture(Utils.GetCdnImageUrlByI18N(PublishedPicture, ""), texture => photo = texture);
        result.SetResult(photo is not null);
    }

    private sealed class Watched(List<WebRequest> requests) : IWebTransport
    {
        private readonly IWebTransport _network = NetworkTransport.Instance;

        public bool TakesRealTime => true;

        public Task<WebAnswer> Send(WebRequest request, CancellationToken abort)
        {
            requests.Add(request);
            return _network.Send(request, abort);
        }

        public Task<ISocketLink> Connect(string url, string? origin, CancellationToken abort) => _network.Connect(url, origin, abort);
    }
}
