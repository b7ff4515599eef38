namespace Tidewarden.Client;

/// <summary>A tool that a command shows and hides in turn. It comes back at every start for as long as its stored flag is on.</summary>
internal abstract class ToolCommand
{
    private readonly GameDebuger _console;
    private readonly string _template, _prefsKey;
    private bool _openStatus;
    private Node? _go;

    protected ToolCommand(GameDebuger console, string template, string prefsKey)
    {
        _console = console;
        _template = template;
        _prefsKey = prefsKey;
        if (Prefs.GetInt(prefsKey) == 1) Handle();
    }

    public void Handle()
    {
        if (_openStatus)
        {
            GameDebuger.DestroyGo(_go);
            MarkClosed();
            return;
        }

        _openStatus = true;
        Prefs.SetInt(_prefsKey, 1);
        _go = _console.InstGameobject(_template, setParent: true);
    }

    public void MarkClosed()
    {
        if (_openStatus) Prefs.SetInt(_prefsKey, 0);
        _openStatus = false;
        _go = null;
    }
}

internal sealed class GameCommandFPS(GameDebuger console) : ToolCommand(console, nameof(FPSDisplay), PrefsKeys.Fps);

internal sealed class GameCommandLANG(GameDebuger console) : ToolCommand(console, nameof(LanguageSelector), PrefsKeys.LanguageSelector);

/// <summary>Turns the debug log on, with its viewer, and off. The viewer, once made, stays until the program ends.</summary>
internal sealed class GameCommandLog
{
    private readonly GameDebuger _console;
    private bool _openStatus;
    private Node? _go;

    public GameCommandLog(GameDebuger console)
    {
        _console = console;
        if (Prefs.GetInt(PrefsKeys.Logger) == 1) Open(store: false);
    }

    public void Open(bool store)
    {
        if (_openStatus) return;
        _openStatus = true;
        if (store) Prefs.SetInt(PrefsKeys.Logger, 1);
        Debug.EnableDebugLog(true);
        _go = _go.Alive() ?? _console.InstGameobject(nameof(LogViewer), setParent: true);
    }

    public void Silence()
    {
        _openStatus = false;
        Prefs.SetInt(PrefsKeys.Logger, 0);
        Debug.EnableDebugLog(Utils.IsEditor);
    }
}
