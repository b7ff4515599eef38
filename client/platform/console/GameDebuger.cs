namespace Tidewarden.Client;

/// <summary>The debug console: commands that testers type into the chat, the feedback form or the gift code's field. Every build has it.</summary>
public sealed class GameDebuger : Component
{
    public const string DebugerAssetBundleName = "lz4_debuger";

    public const string Fps = "@FPS";
    public const string LogWindow = "@LOGWIN";
    public const string Lang = "@LANG";
    public const string Cgi = "@CGI ";
    public const string Chat = "@CHAT ";
    public const string NewDay = "@NEWDAY";
    public const string StoreReview = "@__IOS_APPSTORE_VERIFY__";
    public const string TestAd = "@TESTAD";
    public const string JsonPretty = "@JSONPP";
    public const string NoLog = "@NOLOG";
    public const string StackTraces = "@ST ";
    public const string Country = "@COUNTRY";

    private static GameDebuger? s_instance;

    private GameCommandFPS _fpsCmdHandler = null!;
    private GameCommandLog _logCmdHandler = null!;
    private GameCommandLANG _langCmdHandler = null!;
    private GameCommandCgi _cgiCmdHandler = null!;
    private GameCommandiOSVerify? _iosVerifyCmdHandler;
    private Archive? _debugerAssetBundler;

    public static GameDebuger? Instance => s_instance.Alive();

    public static GameDebuger GetInstance() => Instance ?? new Node(nameof(GameDebuger)) { KeptAcrossScenes = true }.Add<GameDebuger>();

    /// <summary>True when the text was a command, even one with a useless argument: the field is then emptied and nothing is sent.</summary>
    public static bool ExcuteCommand(string cmd) => Instance?.HandleDebugCMD(cmd) ?? false;

    public static void DestroyGo(Node? node) => node.Alive()?.Destroy();

    /// <summary>Makes one of the tools; null when there is no such template.</summary>
    public Node? InstGameobject(string name, bool setParent)
    {
        if (_debugerAssetBundler?.Load<Template>(name) is { } template)
            return template.Instantiate(setParent ? Node : null);
        Debug.LogError("load debuger asset from assetbundle failed:", name);
        return null;
    }

    public void CreateDebugButton() => InstGameobject(nameof(Tester), setParent: false);

    /// <summary>Opens the log like the command <see cref="LogWindow"/>, but only until the program ends.</summary>
    public void OpenLogForThisRun() => _logCmdHandler.Open(store: false);

    public void CloseLangSelector() => _langCmdHandler.MarkClosed();

    protected override void Awake()
    {
        if (Instance is not null)
        {
            Debug.LogError("Duplicated Game Debuger!");
            Destroy();
            return;
        }

        s_instance = this;
        string path = AssetBundleManager.GetLocalAssetBundlePath(DebugerAssetBundleName);
        if (!Utils.IsEditor || File.Exists(path))
        {
            _debugerAssetBundler = AssetBundleManager.LoadSync(DebugerAssetBundleName);
            if (_debugerAssetBundler is null) Debug.LogError("load assetbundle failed, path=", path);
        }

        _fpsCmdHandler = new GameCommandFPS(this);
        _logCmdHandler = new GameCommandLog(this);
        _langCmdHandler = new GameCommandLANG(this);
        _cgiCmdHandler = new GameCommandCgi();
    }

    private bool HandleDebugCMD(string cmd)
    {
        string argument = "";
        if (Is(Fps)) _fpsCmdHandler.Handle();
        else if (Is(LogWindow)) _logCmdHandler.Open(store: true);
        else if (Is(Lang)) _langCmdHandler.Handle();
        else if (Begins(Cgi)) _cgiCmdHandler.Handle(argument);
        else if (Begins(Chat)) GameCommandChat.Handle(argument);
        else if (Is(NewDay)) GameCommandNewDay.Handle();
        else if (Is(StoreReview)) (_iosVerifyCmdHandler ??= new GameCommandiOSVerify()).Handle();
        else if (Begins(TestAd)) GameCommandShowAdvertisingTest.Handle(argument);
        else if (Begins(JsonPretty)) RequestLog.IsPretty = !RequestLog.IsPretty;
        else if (Begins(NoLog)) _logCmdHandler.Silence();
        else if (Begins(StackTraces)) GameCommandLoggingSetting.Instance.Handle(argument);
        else if (Begins(Country)) GameCommandCountrySetting.Handle(argument);
        else return false;
        return true;

        bool Is(string word) => cmd.Equals(word, StringComparison.OrdinalIgnoreCase);

        bool Begins(string word)
        {
            if (!cmd.StartsWith(word, StringComparison.OrdinalIgnoreCase)) return false;
            argument = cmd[word.Length..].Trim();
            return true;
        }
    }
}
