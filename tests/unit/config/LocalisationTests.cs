using System.IO.Compression;
using pb;

namespace Tidewarden.UnitTests;

public sealed class LocalisationTests : HostTest
{
    private const string Texts = """{"name": "Language", "resourcePath": "{CdnUrl}texts-1.txt", "unpackerType": "StringTable"}""";

    public LocalisationTests()
    {
        LanguageController.CurrentLanguage = "English";
        Files["texts-1.txt"] = Utf8("k = a = b\r\nno entry\nlines = one\\ntwo\nt0 = x\nt1 = y\nt3 = z\nvia = By [Platform.Abbreviation]\nempty =");
    }

    private static I18NManager Manager => I18NManager.Instance;

    [Theory]
    [InlineData("English", "12/7/2028 5:05 PM")]
    [InlineData("ChineseTraditional", "2028/12/7 \u4E0B\u53485:05")]
    [InlineData("German", "07.12.2028 17:05")]
    [InlineData("Chinese", "2028/12/7 17:05")]
    [InlineData("French", "07/12/2028 17:05")]
    [InlineData("Spanish", "7/12/2028 17:05")]
    [InlineData("Thai", "7/12/2571 17:05")]
    [InlineData("Vietnamese", "07/12/2028 17:05")]
    [InlineData("Indonesian", "07/12/2028 17.05")]
    public void A_date_is_written_as_the_language_does_whatever_the_system_knows_of_it(string language, string date)
    {
        LanguageController.CurrentLanguage = language;
        Assert.Equal(date, LanguageController.GetDateText(new DateTime(2028, 12, 7, 17, 5, 0)));
    }

    [Theory]
    [InlineData("", true, false)]
    [InlineData("2.30", true, false)]
    [InlineData("2.31", false, false)]
    [InlineData("RegEx|305$", true, false)]
    [InlineData("RegEx|", false, true)]
    [InlineData("RegEx|(", false, true)]
    [InlineData(@"RegEx|^((.)|(.)|(.)|(.)|(.)|(.)|(.)|(.)|(.)|(.)|(.)|(.))*\1[xy]", false, true)] // 12 ways a character
    public void An_entry_serves_by_the_beginning_of_the_version_or_by_a_pattern(string version, bool serves, bool logged)
    {
        var record = new I18NVersionLocalConfigAry { Ary = { new I18NVersionLocalConfig { Version = version } } };
        Assert.Equal(serves, I18NVersionRecord.GetCurrentVersionLocalConfig(record, "2.30.5.305") is not null);
        Assert.Equal(logged, TakeErrors().Length > 0);
    }

    [Theory]
    [InlineData("list.json?v=3", $"[{Texts}]", true, null)]
    [InlineData("list.XML", """<a><!-- --><b name="Language" resourcePath="{CdnUrl}texts-1.txt" unpackerType="stringtable"/></a>""", true, null)]
    [InlineData("list.json", $$"""[{"name": "GeneralConfigUrl", "unpackerType": "odd"}, {"name": "Language", "unpackerType": "odd"}, {{Texts}}]""",
        true, null)]
    [InlineData("list.json", $$"""[5, {"name": "NoLoader"}, {{Texts}}]""", true, "skipped")]
    [InlineData("list.json", """[{"name": "Language", "resourcePath": "http://x/y", "unpackerType": "odd"}]""",
        false, "not supported unpacker type:odd")]
    [InlineData("list.json", """[{"name": "Language", "resourcePath": "file:///etc/passwd", "unpackerType": "stringtable"}]""",
        false, "Not supported path")]
    [InlineData("list.json", Texts, false, "parse error, json:")]
    [InlineData("list.xml", """<!DOCTYPE a [<!ENTITY e "x">]><a/>""", false, "parse res conf error")]
    [InlineData("list.txt", "[]", false, "not supported conf type:txt")]
    public void A_resource_list_loads_or_fails_its_language(string name, string list, bool loads, string? error)
    {
        Initialize(name, list);
        Assert.Equal(loads, Manager.IsInitedSuccess);
        Assert.Equal(loads ? "a = b" : "", Language.GetText("k"));
        if (error is not null) AssertLogged(error);
    }

    [Fact]
    public void Texts_have_lines_arrays_and_wildcards_and_cost_no_memory()
    {
        Files["texts-1.txt"] = [.. Files["texts-1.txt"]!, .. Utf8("\nCommon.Platform.Abbreviation.Guest = a guest")];
        Initialize("list.json", $"[{Texts}]");
        Assert.Equal("one\ntwo", Language.GetText("lines"));
        Assert.Equal(["x", "y"], Language.GetArray("t"));
        Assert.Empty(Language.GetArray("k"));
        Assert.Equal("By [Platform.Abbreviation]", Language.GetText("via"));
        Global.loginType = 0;
        Assert.Equal("By a guest", Language.GetText("via"));

        Assert.Equal(0, Garbage.Of(static () =>
        {
            for (int i = 0; i < 100; i++) Language.GetText("lines");
        }));
    }

    [Fact]
    public void A_failed_language_leaves_the_old_one_in_use_and_a_good_one_releases_it()
    {
        Files["art-1.zip"] = Zip();
        Initialize("first.json",
            $$"""[{{Texts}}, {"name": "Sprite.Localized", "resourcePath": "{CdnUrl}art-1.zip", "unpackerType": "assetbundle"}]""");
        Initialize("broken.json", "{}");
        AssertLogged("init failed");
        Assert.Equal(("a = b", 1), (Language.GetText("k"), AssetBundleManager.GetReferencedCount("art")));

        Initialize("second.json", $"[{Texts}]");
        Assert.Equal(0, AssetBundleManager.GetReferencedCount("art"));
    }

    [Theory]
    [InlineData("", "published", "Guest")]
    [InlineData("dispose", "", "Guest")]
    [InlineData("switch", "", "Gast")]
    public void Published_texts_follow_the_shipped_ones_unless_their_language_has_gone(string meanwhile, string expected, string guest)
    {
        Files["texts-1.txt"] = null;
        LanguageController.Initialize();
        Initialize("list.json", $"[{Texts}]");
        Assert.True(Manager.IsInitedSuccess);
        if (meanwhile == "dispose") Manager.Dispose();
        if (meanwhile == "switch")
        {
            LanguageController.Switch("German");
            AssertLogged("cannot find local config of German");
        }

        Network.Answer(Network.Requests[^1], new WebAnswer(200, "late = published"));
        World.StepFrames(3);
        Assert.Equal(expected, Language.GetText("late"));
        Assert.Equal(guest, Language.GetText("Common.Platform.Abbreviation.Guest"));
    }

    [Theory]
    [InlineData("ui", "ui_2.27.5")]
    [InlineData("old", "old")]
    public void An_archive_has_the_name_of_the_newest_compatible_version(string key, string expected)
    {
        Files["texts-1.txt"] = Utf8("ui_2.27.5.Android = x\nui_2.25.5.Android = x\nold_2.23.5.Android = x");
        Initialize("list.json", $"[{Texts}]");
        Assert.Equal(expected, Manager.QueryDynamicText(key, "Language", "2.30.5"));
    }

    [Theory]
    [InlineData("zh-CN", "Chinese")]
    [InlineData("zh-Hans-HK", "Chinese")]
    [InlineData("zh-TW", "ChineseTraditional")]
    [InlineData("de-AT", "German")]
    [InlineData("ja-JP", "English")]
    public void The_device_names_the_language(string tag, string language) => Assert.Equal(language, LanguageController.GetSupportedLanguageKey(tag));

    [Fact]
    public void A_language_with_a_main_font_puts_it_on_the_texts_until_another_comes()
    {
        Archives.OpenPacked("assets/common");
        Text text = Template.Parse("Label", """<template><Text style="title"/><Language key="k"/></template>""", Archives.Source).Instantiate<Text>();
        Font? own = text.Font;
        float lineHeight = text.LineHeight;
        Files["fonts-1.zip"] = ArchiveWithMainFont();
        Language.ReloadFont();
        Initialize("broken.json", "{}");
        TakeErrors();
        Initialize("font.json", $$"""[{{Texts}}, {"name": "Font.General", "resourcePath": "{CdnUrl}fonts-1.zip", "unpackerType": "assetbundle"}]""");
        Assert.Equal("MainFont", text.Font!.Name);
        Assert.Equal(lineHeight * 1.2f, text.LineHeight);
        Assert.Equal("a = b", text.Value);

        Initialize("plain.json", $"[{Texts}]");
        Language.ReloadFont();
        Assert.Equal((own, lineHeight), (text.Font, text.LineHeight));
    }

    [Fact]
    public void A_localised_picture_follows_the_language_that_loads()
    {
        Files["art-1.zip"] = File.ReadAllBytes(ContentFolders.PackedArchive("assets/localizedres/localizedres_en"));
        Image image = Template.Parse("Title", """<template><Image/><LocalizationSprite spriteName="hurray"/></template>""", Archives.Source)
            .Instantiate<Image>();
        World.Step();
        Initialize("art.json", """[{"name": "Sprite.Localized", "resourcePath": "{CdnUrl}art-1.zip", "unpackerType": "assetbundle"}]""");
        Assert.Equal("Localized/en/hurray", image.Sprite?.Name);
    }

    [Fact]
    public void A_text_takes_its_size_from_its_words_and_keeps_its_first_gradient()
    {
        Archives.OpenPacked("assets/common");
        Files["texts-1.txt"] = Utf8("win = <size=40>Win</size>");
        Initialize("list.json", $"[{Texts}]");
        const string label = """<template><Text style="title"/><Language key=" win " gradientEffectType="yellow"/></template>""";
        Text text = Template.Parse("Label", label, Archives.Source).Instantiate<Text>();
        Assert.Equal((40, true), (text.Size, text.Effects.Outline));

        Language language = text.Node.Require<Language>();
        language.SetGradientEffect(TextEffect.GradientEffectType.Blue);
        language.SetShadowEffect(TextEffect.ShadowEffectType.DarkRed);
        Assert.Equal((Color.Bytes(253, 243, 203), Color.Bytes(124, 20, 38)), (text.Effects.GradientTop, text.Effects.ShadowColor));
        Assert.Equal(-2.0625f, text.Effects.ShadowDistance.Y, 0.001f);
        language.SetShadowEffect(TextEffect.ShadowEffectType.None);
        Assert.False(text.Effects.Shadow);
    }

    private static byte[] ArchiveWithMainFont()
    {
        using ZipArchive fonts = ZipFile.OpenRead(ContentFolders.PackedArchive("assets/fonts"));
        using var bytes = new MemoryStream();
        using (var zip = new ZipArchive(bytes, ZipArchiveMode.Create, leaveOpen: true))
        using (Stream entry = zip.CreateEntry("MainFont.ttf").Open())
            fonts.GetEntry("fonts/label.ttf")!.Open().CopyTo(entry);
        return bytes.ToArray();
    }

    private void Initialize(string listName, string list)
    {
        Files[listName] = Utf8(list);
        Manager.InitializeByJson(JsonUtils.ToArray(JsonUtils.ParseJson(
            $$"""[{"ary": [{"name": "English", "retrieverType": "http", "resourcePath": "{{Host + listName}}"}]}]""")));
        Finish(Manager.WaitForInitialized());
    }
}
