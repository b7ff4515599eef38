using System.Text.Json.Nodes;
using Tidewarden.Content;

namespace Tidewarden.UnitTests;

public sealed class ContentToolTests : WorldTest
{
    private readonly ContentFixture _content = new();

    public override void Dispose()
    {
        _content.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData("Sync/Sync_Island/Splash", "assets/sync/sync_island")]
    [InlineData("Common/TopTip/TopTip", "assets/common")]
    [InlineData("Common_Reward/Spine_Money/Data", "assets/common_reward")]
    [InlineData("DynamicModules/Pet/Prefabs/X", "pet_prefabs")]
    [InlineData("Archives/island_3/pictures/1_1", "island_3")]
    [InlineData("kit/button/primary", "assets/kit")]
    public void A_name_decides_its_archive(string name, string archive) => Assert.Equal(archive, ArchiveNames.Of(name));

    [Fact]
    public void A_table_is_found_through_the_index_and_the_version_record()
    {
        _content.With("tables/ZhuanPanShow1_4_0.txt", "planetId | rand\n3 | {key: \"a, b\", value: 5_000}, {key: c}\n | ").Build();

        string record = JsonNode.Parse(_content.Read("host/index.json"))!["gaeBytes"]!.ToString();
        string fileName = JsonNode.Parse(_content.Read("host/config/" + record))!["ZhuanPanShow1_4_0.bytes"]!.ToString();
        byte[] bytes = File.ReadAllBytes(_content.PathOf("host/config/" + fileName));
        var rows = pb.ZhuanPanShowConfigAry.Parser.ParseFrom(bytes).Ary;

        Assert.Equal($"ZhuanPanShow1_4_0-{Blob.Md5(bytes)}.bytes", fileName);
        Assert.Equal([("a, b", 5000u), ("c", 0u)], rows[0].Rand.Select(item => (item.Key, item.Value)));
        Assert.False(rows[1].HasPlanetId);
    }

    [Fact]
    public void Every_language_is_published_with_English_where_it_has_no_text()
    {
        _content.With("texts/en/a.txt", "A.one = One\nA.two = Spin the wheel").With("texts/th/a.txt", "A.two = หมุนวงล้อตอนนี้").Build();

        JsonArray languages = JsonNode.Parse(_content.Read("host/index.json"))!["i18nVersionLocal"]![0]!["ary"]!.AsArray();
        JsonNode thai = languages.Single(language => (string?)language!["name"] == "Thai")!;
        JsonNode table = JsonNode.Parse(Fetch(thai))!.AsArray().Single(entry => (string?)entry!["name"] == "Language")!;
        string texts = Fetch(table);

        Assert.Equal(9, languages.Count);
        Assert.Equal("A.one = One\nA.two = หมุนวงล้อตอนนี้\n", texts.Replace("\u200B", ""));
        Assert.Contains("หมุน\u200Bวงล้อ\u200B", texts, StringComparison.Ordinal);
        Assert.Equal(texts, _content.Read("packed/Localization/Thai/Language.txt"));
        Assert.EndsWith($"-{Blob.Md5(texts)}.txt", table["resourcePath"]!.ToString());
        Assert.Contains($"Thai = {Blob.Md5(texts)}\n", _content.Read("packed/Localization/LanguageKey.txt"));

        string Fetch(JsonNode entry) => _content.Read(entry["resourcePath"]!.ToString().Replace("{CdnUrl}", "host/"));
    }

    [Fact]
    public void An_archive_needs_whatever_its_assets_name_and_what_those_name()
    {
        _content.With("templates/DynamicModules/Pet/Window.xml", """<template><use kit="frame"/></template>""")
            .With("kit/frame.xml", """<template><Image sprite="Wood/plank"/></template>""")
            .With("pictures/Wood/plank.svg", ContentFixture.Square).With("pictures/Stone/wall.svg", ContentFixture.Square).Build();

        Assert.Equal(["assets/kit", "assets/wood"], _content.DependenciesOf("pet"));
        string table = Assert.Single(_content.Written().Keys, file => file.Contains("AssetBundleTable"));
        Assert.Contains("host/autoab/AssetBundles/Android/" + _content.Read(table).Split('\n')[0].Replace("pet.Android = ", ""),
            _content.Written().Keys);
    }

    [Fact]
    public void Only_what_a_change_touches_is_written_again()
    {
        _content.With("pictures/A/a.svg", ContentFixture.Square).With("pictures/DynamicModules/B/b.svg", ContentFixture.Square);
        Dictionary<string, DateTime> first = _content.With("tables/Scene.txt", "sceneId\n1").Build().Written();
        Assert.Equal(first, _content.Build().Written());

        _content.With("pictures/DynamicModules/B/b.svg", ContentFixture.Square.Replace("FF0000", "00FF00"));
        Dictionary<string, DateTime> second = _content.Build().Written();

        Assert.All(second.Except(first), file => Assert.DoesNotMatch(@"^packed/|/Scene-", file.Key));
        Assert.NotEqual(Assert.Single(first.Keys, IsHostedArchive), Assert.Single(second.Keys, IsHostedArchive));

        static bool IsHostedArchive(string file) => file.StartsWith("host/autoab/", StringComparison.Ordinal);
    }

    [Fact]
    public void Variants_become_sprites_on_one_page_with_their_borders_and_bleed()
    {
        _content.With("pictures/UI/box.svg", """
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {2 * r + 4} 20" data-slice="{r} 3 {r} 3" data-bleed="2 0 2 4">
              <variants><variant name="s" r="5"/><variant name="l" r="8"/></variants>
              <variants><variant name="" fill="#FF0000"/><variant name="blue" fill="#0000FF"/></variants>
              <rect width="{2 * r + 4}" height="20" fill="{fill}"/>
            </svg>
            """).Build();

        Archive archive = _content.Open("assets/ui");
        Sprite small = archive.Load<Sprite>("box-s")!, large = archive.Load<Sprite>("box-l-blue")!;

        Assert.Equal((new Vector2(14, 20), new Vector2(20, 20)), (small.Size, large.Size));
        Assert.Equal(new Edges(10, 3, 10, 7), large.Border);
        Assert.Same(small.Texture, large.Texture);
        Assert.Equal([255, 0, 0, 255], PixelOf(small, 0.5f));
        Assert.Equal([0, 0, 255, 255], PixelOf(large, 0.5f));
        Assert.Equal([0, 0, 0, 0], PixelOf(large, 0.04f));

        static byte[] PixelOf(Sprite sprite, float across) => sprite.Texture.ReadPixels()!.Row((int)(sprite.Uv.Center.Y * sprite.Texture.Height))
            .Slice((int)((sprite.Uv.X + sprite.Uv.Width * across) * sprite.Texture.Width) * 4, 4).ToArray();
    }

    [Fact]
    public void A_result_is_made_once_by_builds_that_run_at_once_and_again_when_it_is_damaged()
    {
        int made = 0;

        byte[] Get()
        {
            return new ResultCache(_content.Cache).Get(new CacheKey("key"), assets =>
            {
                Interlocked.Increment(ref made);
                assets.Add("A/a", ".bytes", [1, 2, 3]);
            })[0].Data.Read();
        }

        Parallel.For(0, 8, _ => Assert.Equal([1, 2, 3], Get()));
        Assert.Equal(1, made);

        string kept = Directory.GetFiles(_content.Cache, "key", SearchOption.AllDirectories).Single();
        File.WriteAllBytes(kept, File.ReadAllBytes(kept)[..^1]);
        Assert.Equal([1, 2, 3], Get());
        Assert.Equal(2, made);
    }

    [Fact]
    public void A_lock_is_waited_for_even_if_its_file_vanishes_meanwhile()
    {
        string path = Path.Combine(_content.Cache, "some.lock");

        Parallel.For(0, 200, _ => Files.Lock(path, keep: false).Dispose());

        Assert.False(File.Exists(path));
    }
}
