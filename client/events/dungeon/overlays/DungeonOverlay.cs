namespace Tidewarden.Client;

/// <summary>Panels over the cove. They are made for one visit, slide with the game's extra interface, and go with the visit.</summary>
public abstract class DungeonOverlay<T> : Component where T : DungeonOverlay<T>
{
    private const float SlideSeconds = 0.4f;

    private static readonly List<GameAssetRequest> s_requestList = [];

    private readonly List<(Rect Panel, Vector2 Shown, Vector2 Hidden)> _panels = [];

    /// <summary>Switched off once the panels have slid out.</summary>
    [Bound] protected Node _container = null!;

    public static T? mInstance { get; private set; }

    /// <summary>Slid in, or on its way.</summary>
    public bool visible { get; private set; }

    protected Listeners Listeners { get; } = new();

    protected static bool IsExtraVisible => GameStateMgr.Instance.UIExtraVisible;

    protected static IEnumerator Create(string path, bool active)
    {
        if (mInstance is not null) yield break;
        GameAssetRequest request = GameAssets.LoadAsync<Template>(path);
        s_requestList.Add(request);
        yield return request;
        request.As<Template>()?.Instantiate().SetActive(active);
    }

    protected override void Awake()
    {
        mInstance = (T)this;
        Listeners.On(EventNames.ExitDungeon, () => Node.Destroy());
    }

    protected override void OnDestroy()
    {
        Listeners.Clear();
        mInstance = null;
        foreach (GameAssetRequest request in s_requestList) request.Unload();
        s_requestList.Clear();
    }

    /// <param name="away">From where the template has put it to where it hides.</param>
    protected void AddPanel(Rect panel, Vector2 away)
    {
        _panels.Add((panel, panel.AnchoredPosition, panel.AnchoredPosition + away));
        panel.AnchoredPosition += away;
        _container.SetActive(false);
    }

    /// <returns>Whether that changes anything.</returns>
    protected bool Slide(bool on)
    {
        if (visible == on) return false;
        visible = on;
        if (on) _container.SetActive(true);
        foreach ((Rect panel, Vector2 shown, Vector2 hidden) in _panels)
        {
            Tween.StopAll(panel.Node);
            Tween slide = panel.SlideTo(on ? shown : hidden, SlideSeconds).OnComplete(() => _container.SetActive(visible));
            if (on) panel.ComeTo(shown, slide);
        }

        return true;
    }
}
