using System.Globalization;
using System.Text.Json.Nodes;
using Tidewarden.App;
using Tidewarden.Client;
using Tidewarden.Server;

namespace Tidewarden.Bench;

/// <summary>
/// A process that starts as the program does and then does nothing but load, from the real server, and show one picture of what came.
/// Its window is small, so that drawing costs next to nothing.
/// </summary>
internal static class LoadingRound
{
    public const string Option = "--loading-round";
    public const char Separator = '\t';

    private static Image _shown = null!;

    /// <summary>Prints a line for each stage: its name, and the milliseconds of each of its frames.</summary>
    public static int Play(string dataFolder)
    {
        GameClient.WarmUp();
        Task<GameServer> starting = Task.Run(() => BuiltInServer.Start(new AppOptions { DataFolder = dataFolder }));
        bool opened = GameWindow.TryOpen("Tidewarden", out string problem, pixelsPerPoint: 0.25f);
        using GameServer server = starting.Result;
        if (!opened) throw new InvalidOperationException(problem);
        DataFolder.Use(dataFolder);
        Client.Debug.enabled = false;
        Log.ConsoleLevel = LogLevel.Error;
        int errors = 0;
        Log.Written += (level, _) => errors += level == LogLevel.Error ? 1 : 0;

        WarmUp.Bind(typeof(LoadingRound).Assembly); // the bench itself is not precompiled
        Global.CdnUrl = Global.ConfigCdnUrl = server.Address + "cdn/";
        JsonNode? index = JsonUtils.ReadFromPath(Path.Combine(ContentFolders.Host, "index.json"));

        // As in the program, the stored settings are read and the first load is begun before anything shows. The rest follows in its order.
        _ = Prefs.GetString(PrefsKeys.InstallVersion);
        new Node(nameof(GameAssets)).Add<GameAssets>();
        Routine firstBatch = Routines.RunKept(Global.Assets.PreloadOnStartup());
        ShowSplash();

        Measure("the first shared assets", Await(firstBatch));
        Measure("the record on the device and the shipped texts", LoadShippedTexts());
        Measure("localisation", LoadLocalisation(index));
        Measure("tables", ConfigCenterMgr.Instance.InitAndPreLoad(index));
        Measure("the other shared assets", Global.Assets.LoadAssets());
        Measure("settings", DynamicConfig.LoadConfig());
        Measure("sounds", LoadSounds());
        Measure("archives within a call", LoadWithinCalls());
        Measure("packed archives", LoadArchives(AssetBundleManager.IsPackedAssetBundle));
        Measure("published archives", LoadArchives(name => !AssetBundleManager.IsPackedAssetBundle(name)));
        Measure("a picture by address", LoadPicture());
        Measure("another language", SwitchLanguage());
        Measure("giving back", GiveBack());
        Print("all these with the display's waits", PacedFrames.Whole);
        PacedFrames.Whole.Clear();
        Measure("nothing, for comparison", Await(Wait.Seconds(10)));
        Print("nothing, with the display's waits", PacedFrames.Whole);
        GameWindow.Close();
        return errors;
    }

    /// <summary>Like the program's splash: read before anything shows, and the first thing drawn, so the driver compiles its shaders here.</summary>
    private static void ShowSplash()
    {
        Sprite helm = AssetBundleManager.LoadSync("assets/start")!.Load<Sprite>("helm")!;
        _shown = new Node("Picture", new Node("Splash").Add<Canvas>().Node).Add<Image>();
        _shown.Sprite = helm;
        _shown.Rect.Size = new Vector2(200);
        while (!helm.Texture.Prepare()) Thread.Sleep(1);
        Frame();
        Memory.Tidy();
    }

    private static void Frame() => GameWindow.Frame(1f / Time.FrameRate);

    private static void Measure(string stage, IEnumerator steps) => Print(stage, PacedFrames.Play(steps, Frame));

    private static void Print(string stage, List<double> frames) =>
        Console.WriteLine(string.Join(Separator, frames.Select(frame => frame.ToString("F2", CultureInfo.InvariantCulture)).Prepend(stage)));

    private static IEnumerator Await(object what)
    {
        yield return what;
    }

    private static IEnumerator LoadShippedTexts()
    {
        new Node(nameof(ConfigCenterMgr)).Add<ConfigCenterMgr>();
        LanguageController.Initialize();
        while (!LanguageController.IsInitialized) yield return null;
    }

    private static IEnumerator LoadLocalisation(JsonNode? index)
    {
        I18NManager.Instance.InitializeByJson(index.GetArray("i18nVersionLocal"));
        yield return I18NManager.Instance.WaitForInitialized();
    }

    private static IEnumerator LoadSounds()
    {
        yield return AudioPlayer.Instance.LoadAudio(BackgroundMusic.MainTrack);
        AudioPlayer.Instance.Preload();
    }

    private static IEnumerator LoadWithinCalls()
    {
        foreach (string name in AssetBundleManager.Names)
        {
            if (!name.StartsWith(Config.SyncFolder, StringComparison.Ordinal)) continue;
            AssetBundleManager.LoadSync(name);
            yield return null;
        }
    }

    private static IEnumerator GiveBack()
    {
        GameAssets.UnloadUnusedAssets();
        yield return Wait.Seconds(0.5f);
    }

    /// <summary>One after another, each given back when the next has come, as a player's way through windows and islands does.</summary>
    private static IEnumerator LoadArchives(Func<string, bool> isMeant)
    {
        string? before = null;
        foreach (string name in AssetBundleManager.Names.Where(isMeant).ToArray())
        {
            AssetBundleOperation load = AssetBundleManager.Load(name);
            yield return load;
            if (before is not null) AssetBundleManager.Unload(before);
            before = name;
            _shown.Sprite = null;
            foreach (string asset in load.Bundle!.Names)
            {
                _ = load.Bundle.Load<Template>(asset);
                _shown.Sprite = load.Bundle.Load<Sprite>(asset) ?? _shown.Sprite;
            }

            yield return null;
        }
    }

    private static IEnumerator LoadPicture()
    {
        Texture? picture = null;
        yield return DownloadHelper.DownloadTexture(Utils.GetCdnImageUrlByI18N("gallery-photo", ""), texture => picture = texture);
        _shown.Sprite = new Sprite(picture!);
        yield return Wait.Seconds(0.2f);
    }

    private static IEnumerator SwitchLanguage()
    {
        LanguageController.Switch(LanguageController.SupportedLanguages.Thai);
        yield return I18NManager.Instance.WaitForInitialized();
    }
}
