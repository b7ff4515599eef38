namespace Tidewarden.UnitTests;

public sealed class HeadImageTests : HostTest
{
    private const string Url = Host + "head.png";

    public HeadImageTests() => Files["head.png"] = new Pixels(8, 8).ToPng();

    private static string IndexPath => DataFolder.PathOf("img_cache/used_time_text/CacheTextureList");

    [Fact]
    public void All_who_wait_share_one_download_and_the_next_gets_it_at_once()
    {
        List<Texture> got = [];
        void Withdrawn(Texture texture) => got.Add(null!);
        for (int i = 0; i < 10; i++) HeadImageDownload.Instance.GetImageFromUrl(Url, dontCache: true, null, got.Add);
        HeadImageDownload.Instance.GetImageFromUrl(Url, dontCache: true, null, Withdrawn);
        HeadImageDownload.UnRegisterLoadedCallback(Url, Withdrawn);
        World.StepFrames(5);
        HeadImageDownload.Instance.GetImageFromUrl(Url, dontCache: true, () => Assert.Fail(), got.Add);

        Assert.Equal(11, got.Count);
        Assert.Single(got.Distinct());
        Assert.Single(Asked);
        Assert.False(File.Exists(IndexPath));
    }

    [Theory]
    [InlineData(23, 0)]
    [InlineData(25, 1)]
    public void A_file_is_fresh_for_a_day(int hours, int downloads)
    {
        Fetch();
        DownloadHelper.Discard(Url);
        SteppedClock.Advance(hours * 3600);
        Restart();
        Fetch();
        Assert.Equal(downloads, Asked.Length);
    }

    [Fact]
    public void A_full_index_gives_up_its_newest_picture_and_skips_bad_lines()
    {
        string[] lines = ["nonsense", "../../prefs=999", "ab=soon", .. Enumerable.Range(0, 150).Select(i => $"{i:x32}={(i == 40 ? 900 : i)}")];
        string newest = DataFolder.PathOf($"img_cache/{40:x32}.bytes");
        FileEx.WriteAllText(IndexPath, string.Join('\n', lines));
        FileEx.WriteAllText(newest, "");
        Fetch();

        Assert.False(File.Exists(newest));
        Assert.Equal([.. lines[3..43], .. lines[44..103]], File.ReadAllLines(IndexPath)[..^1]);
    }

    [Fact]
    public void A_cached_body_that_is_no_picture_is_fetched_again()
    {
        FileEx.WriteAllBytes(DownloadHelper.CachePathOf(Url), Files["head.png"]![..30]);
        Fetch();
        Assert.Equal(Files["head.png"], File.ReadAllBytes(DownloadHelper.CachePathOf(Url)));
    }

    private static void Fetch()
    {
        Texture? head = null;
        HeadImageDownload.Instance.GetImageFromUrl(Url, dontCache: false, null, texture => head = texture);
        StepUntil(() => head is not null);
        World.Step();
    }
}
