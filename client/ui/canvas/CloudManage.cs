namespace Tidewarden.Client;

/// <summary>
/// The two curtains that hide a change of the view, reached as <c>Global.Camera.Cloud</c>. They are loaded when one is first needed.
/// </summary>
public sealed class CloudManage : Component
{
    public const int leaf = 0;
    public const int cloud = 1;

    private const int OpeningsBetweenSweeps = 5;

    private static readonly string[] Paths = ["Cloud/Leaf", "Cloud/Cloud"];

    private readonly List<GameAssetRequest> _listRequest = [];

    // Null for one that did not load: the view then changes uncovered.
    private readonly List<SceneChanger?> _listChanger = [];
    private Routine? _loading;
    private int _openTimes, _keepers;

    public bool Visible { get; private set; }

    /// <summary>A curtain is on its way over the screen.</summary>
    public bool IsPlayingOpen { get; private set; }

    /// <summary>0 to 1.</summary>
    public float Progress { set => CurChanger?.Progress = value; }

    private SceneChanger? CurChanger => _listChanger.Find(static changer => changer is { Visible: true });

    /// <summary>A routine that ends when the screen is covered.</summary>
    public IEnumerator Show(int index)
    {
        if (_loading is { IsDone: false })
        {
            yield return _loading;
            yield return null;
        }
        else if (_listChanger.ElementAtOrDefault(index) is { Visible: true })
        {
            yield break;
        }

        Visible = IsPlayingOpen = true;
        try
        {
            if (_listChanger.Count < Paths.Length)
            {
                _loading = Run(Instantiate());
                yield return _loading;
            }
            // A hide may have come while they were loading, and nobody would repeat it.
            if (Visible && _listChanger.ElementAtOrDefault(index) is { } changer) yield return changer.Show();
        }
        finally
        {
            IsPlayingOpen = false;
        }

        _openTimes++;
        if (_openTimes % OpeningsBetweenSweeps == 0) GameAssets.UnloadUnusedAssets();
    }

    /// <summary>A routine: closes a curtain, runs the steps behind it with the input off, and opens it. Nobody else can open it meanwhile.</summary>
    public IEnumerator Behind(int index, IEnumerator steps)
    {
        using Hold hold = Hold.Input();
        _keepers++;
        try
        {
            yield return Show(index);
            yield return steps;
        }
        finally
        {
            _keepers--;
            Hide();
        }
    }

    public void Hide()
    {
        if (_keepers > 0) return;
        CurChanger?.Hide();
        Visible = false;
    }

    public void ProgressHide() => CurChanger?.ProgressHide();

    public void ShowLoading(bool show) => CurChanger?.ShowLoading(show);

    public void SetHintText(string hint) => CurChanger?.SetHintText(hint);

    protected override void OnDestroy()
    {
        foreach (GameAssetRequest request in _listRequest) request.Unload();
        foreach (SceneChanger? changer in _listChanger) changer.Alive()?.Node.Destroy();
        _listRequest.Clear();
        _listChanger.Clear();
    }

    private IEnumerator Instantiate()
    {
        using Hold hold = Hold.Input();
        while (_listChanger.Count < Paths.Length)
        {
            GameAssetRequest request = GameAssets.LoadAsync<Template>(Paths[_listChanger.Count]);
            _listRequest.Add(request);
            yield return request;
            _listChanger.Add(request.As<Template>()?.Instantiate<SceneChanger>());
        }
    }
}
