using System.Collections.Concurrent;

namespace Tidewarden.Client;

/// <summary>The newest lines of the log, in the game's own window. It starts folded, as a button that counts the errors.</summary>
public sealed class LogViewer : Component
{
    public const int MostLines = 1000;

    private const int LongestLine = 4000, LongestPreview = 160;
    private const float SecondsBetweenUpdates = 0.25f;

    [Bound] private Button _unfold = null!;
    [Bound] private Text _errorCount = null!;
    [Bound] private Node _window = null!;
    [Bound] private Button _fold = null!;
    [Bound] private Button _clear = null!;
    [Bound] private Button _copy = null!;

    /// <summary>Both lists have an entry for each <see cref="LogLevel"/>, in its order.</summary>
    [Bound] private List<Toggle> _levels = [];

    [Bound] private List<Color> _colors = [];
    [Bound] private VirtualList _list = null!;
    [Bound] private Text _whole = null!;

    private readonly ConcurrentQueue<Line> _arrived = [];
    private readonly List<Line> _lines = [];
    private List<Line> _shown = [];

    /// <summary>Stored, so that others can set it without having the viewer. A new viewer starts folded, whatever was stored.</summary>
    public static bool IsUnfolded
    {
        get => Prefs.GetInt(PrefsKeys.LogWindowShown) == 1;
        set => Prefs.SetInt(PrefsKeys.LogWindowShown, value ? 1 : 0);
    }

    protected override void Awake()
    {
        Prefs.DeleteKey(PrefsKeys.LogWindowShown);
        Log.Written += Note;
        _unfold.Clicked += static () => IsUnfolded = true;
        _fold.Clicked += static () => IsUnfolded = false;
        _copy.Clicked += () => Device.Clipboard = string.Join('\n', _shown.Select(line => $"[{line.Level}] {line.Text}"));
        _clear.Clicked += Clear;
        foreach (Toggle level in _levels) level.Changed += _ => ShowFromTheEnd();
        Every(0, SecondsBetweenUpdates, TakeArrivals);
    }

    protected override void Update()
    {
        if (_window.Active == IsUnfolded) return;
        _window.SetActive(IsUnfolded);
        _unfold.Node.SetActive(!IsUnfolded);
        if (!IsUnfolded) return;
        _list.AllowReverseRequest = true;
        _list.OnRequestItem = Fill;
        _list.OnInited = FollowTheEnd;
        ShowFromTheEnd();
    }

    protected override void OnDestroy() => Log.Written -= Note;

    private void Note(LogLevel level, string text)
    {
        _arrived.Enqueue(new Line(level, text.Length > LongestLine ? text[..LongestLine] : text));
        if (_arrived.Count > MostLines) _arrived.TryDequeue(out _);
    }

    private void TakeArrivals()
    {
        if (_arrived.IsEmpty) return;
        int shownBefore = _shown.Count;
        while (_arrived.TryDequeue(out Line? line))
        {
            _lines.Add(line);
            if (_window.Active && IsWanted(line)) _shown.Add(line);
        }

        _lines.RemoveRange(0, Math.Max(0, _lines.Count - MostLines));
        ShowErrorCount();
        if (_shown.Count > 2 * MostLines) ShowFromTheEnd();
        else if (_shown.Count > shownBefore) AddRows(_shown.Count - shownBefore);
    }

    // Whoever has scrolled back is reading, and is left there.
    private void AddRows(int count)
    {
        bool isAtTheEnd = !_list.scrollRect.IsDragging && (_list.Items is not [.., var last] || last.Index == _list.ItemCount - 1);
        _list.AddItems(count);
        if (isAtTheEnd) FollowTheEnd();
    }

    private bool IsWanted(Line line) => _levels[(int)line.Level].IsOn;

    private void ShowErrorCount()
    {
        int errors = _lines.Count(line => line.Level == LogLevel.Error);
        _errorCount.Node.Parent!.SetActive(errors > 0);
        _errorCount.Value = $"{Math.Min(errors, 99)}";
    }

    private void Clear()
    {
        _lines.Clear();
        _whole.Value = "";
        ShowErrorCount();
        ShowFromTheEnd();
    }

    private void ShowFromTheEnd()
    {
        _shown = _lines.FindAll(IsWanted);
        _list.Rebuild(_shown.Count);
        FollowTheEnd();
    }

    private void FollowTheEnd() => _list.scrollRect.VerticalPosition = 0;

    private void Fill(VirtualListItem row)
    {
        Line line = _shown[row.Index];
        var text = row.Node.Require<Text>("Text");
        text.Value = line.Text[..Math.Min(line.Text.Length, LongestPreview)].ReplaceLineEndings(" ");
        text.Color = _colors[(int)line.Level];
        var button = row.Node.Require<Button>();
        button.ClearListeners();
        button.Clicked += () => _whole.Value = line.Text;
    }

    private sealed record Line(LogLevel Level, string Text);
}
