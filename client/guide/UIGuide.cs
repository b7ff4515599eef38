namespace Tidewarden.Client;

/// <summary>What guides draw over the game: a dark mask with a hole, a hand, and the fox with something to say.</summary>
public sealed class UIGuide : Component
{
    private const float HoleMargin = 44, FadeSeconds = 0.25f;

    private static UIGuide? s_instance;

    /// <summary>Lies on the target; what is dark hangs on its four sides.</summary>
    [Bound] private Rect _hole = null!;
    [Bound] private CanvasGroup _mask = null!;
    [Bound] private Node _finger = null!;
    [Bound] private Node _longPress = null!;
    [Bound] private Button _dialog = null!;
    [Bound] private Text _dialogText = null!;

    private GameAssetRequest? _request;
    private Node? _target;

    /// <summary>Null until it has loaded.</summary>
    public static UIGuide? Instance => s_instance.Alive();

    public static IEnumerator Initialize()
    {
        if (Instance is not null) yield break;
        using Hold hold = Hold.Input();
        GameAssetRequest request = GameAssets.LoadAsync<Template>("Guide/UIGuide");
        yield return request;
        if (request.As<Template>() is { } template) (s_instance = template.Instantiate<UIGuide>())._request = request;
        else request.Unload();
    }

    /// <summary>Only the target can be pressed.</summary>
    public void ShowFinger(Node target, bool darken) => Point(target, _finger, darken, blocks: true);

    /// <summary>Blocks nothing.</summary>
    public void ShowLongPress(Node target) => Point(target, _longPress, darken: true, blocks: false);

    /// <summary>A routine: until a click anywhere.</summary>
    public IEnumerator ShowDialog(string text)
    {
        Hide();
        _dialogText.Value = text;
        _dialog.Node.SetActive(true);
        while (_dialog.Node.Active) yield return null;
    }

    public void Hide()
    {
        _target = null;
        foreach (Node part in (Node[])[_hole.Node, _finger, _longPress, _dialog.Node]) part.SetActive(false);
    }

    protected override void Awake()
    {
        _dialog.Clicked += Hide;
        Hide();
    }

    protected override void LateUpdate()
    {
        if (_target.Alive() is not { } target) return;

        // Whole points, or a seam shows between the mask's pieces.
        _hole.AnchoredPosition = Vector2.Round(Node.ScreenToLocal(target.ScreenPosition));
        _hole.Size = Vector2.Round(target.Rect!.Size / 2 + new Vector2(HoleMargin)) * 2;
    }

    protected override void OnDestroy() => _request?.Unload();

    private void Point(Node target, Node hint, bool darken, bool blocks)
    {
        Hide();
        _target = target;
        _hole.Node.SetActive(true);
        hint.SetActive(true);
        Tween.StopAll(_mask);
        (_mask.Alpha, _mask.CatchesPointer) = (0, blocks);
        if (darken) _mask.FadeTo(1, FadeSeconds);
    }
}
