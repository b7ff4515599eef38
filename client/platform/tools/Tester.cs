namespace Tidewarden.Client;

/// <summary>The test button of the login page, and its panel.</summary>
public sealed class Tester : Component
{
    private const int FramesBetweenLooks = 58;

    [Bound] private Node _button = null!;
    [Bound] private Node _panel = null!;
    [Bound] private InputField _inputField = null!;

    /// <summary>Its buttons are named after the templates that they open.</summary>
    [Bound] private Node _tools = null!;

    private bool _currentActive = true;
    private string _platformPrefix = "";

    public void OnOpen() => Show(panel: true);

    public void OnClose() => Show(panel: false);

    public void OnLog()
    {
        GameDebuger.ExcuteCommand(GameDebuger.LogWindow);
        LogViewer.IsUnfolded = true;
    }

    public void OnTestEnv() => RunCommand("@cgi {0}-inner testenv");

    public void OnQcEnv() => RunCommand("@cgi {0}-test");

    public void OnStdEnv() => RunCommand("@cgi {0}-std");

    public void OnPreEnv() => RunCommand("@cgi {0}-pre");

    public void OnReleaseEnv() => RunCommand("@cgi {0}release");

    public void OnFps() => RunCommand("@fps");

    public void OnEndEdit()
    {
        GameDebuger.ExcuteCommand(_inputField.Value);
        _inputField.Value = "";
    }

    public void OnCleanPrefs() => Prefs.DeleteAll();

    public void OnCleanCache() => DownloadHelper.ClearCache();

    public void OnSimulateAppStoreVerify() => RunCommand(GameDebuger.StoreReview);

    protected override void Awake()
    {
        Show(panel: false);
        Node.KeptAcrossScenes = true;
        _button.Require<Button>().Clicked += OnOpen;
        _panel.Require<Button>("Close").Clicked += OnClose;
        _inputField.Ended += _ => OnEndEdit();

        (string Name, Action Do)[] controls =
        [
            ("Environments/Test", OnTestEnv),
            ("Environments/Qc", OnQcEnv),
            ("Environments/Std", OnStdEnv),
            ("Environments/Pre", OnPreEnv),
            ("Environments/Release", OnReleaseEnv),
            ("Environments/Reset", () => RunCommand("@cgi reset")),
            ("Switches/Log", OnLog),
            ("Switches/Fps", OnFps),
            ("Switches/Review", OnSimulateAppStoreVerify),
            ("Switches/Prefs", OnCleanPrefs),
            ("Switches/Cache", OnCleanCache),
        ];
        foreach ((string name, Action action) in controls) _panel.Require<Button>("Layout/" + name).Clicked += action;
        foreach (Node tool in _tools.Children) tool.Require<Button>().Clicked += () => OpenTool(tool.Name);
    }

    protected override void Start()
    {
        Node.Find("Panel/Layout/Platform")?.Get<Text>()?.Value = "当前平台：" + Global.platform;
        if (Global.IsCorvanePlatform) _platformPrefix = ServerHostConfig.PlatformServer.Prefix;
    }

    protected override void Update()
    {
        if (Time.Frame % FramesBetweenLooks != 0) return;
        bool isActive = Global.gameStatus != GameStatus.Playing;
        if (isActive == _currentActive) return;
        _currentActive = isActive;
        _button.SetActive(_currentActive && !_panel.Active);
    }

    private void Show(bool panel)
    {
        _panel.SetActive(panel);
        _button.SetActive(!panel && _currentActive);
    }

    private void RunCommand(string pattern) => GameDebuger.ExcuteCommand(StringUtils.Format(pattern, _platformPrefix));

    // A tool stays through the login, so those that need a running game can be opened on the login page too.
    private void OpenTool(string name)
    {
        GameDebuger console = GameDebuger.GetInstance();
        GameDebuger.DestroyGo(console.Node.Find(name));
        console.InstGameobject(name, setParent: true);
        OnClose();
    }
}
