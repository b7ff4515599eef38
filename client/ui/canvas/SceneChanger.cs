namespace Tidewarden.Client;

/// <summary>One curtain over the whole screen, with a loading mark, a percentage and a hint. It does without any child that it lacks.</summary>
public sealed class SceneChanger : Component
{
    [Bound] private string _animShow = "";
    [Bound] private string _animHide = "";

    /// <summary>Loops while the screen is covered.</summary>
    [Bound] private string _animIdle = "";

    /// <summary>The file name of the curtain's sound, without ".mp3".</summary>
    [Bound] private string _audioName = "";

    private Skeleton? _maskSpine;
    private Node? _loadingGO;
    private Text? _progressText;
    private Text? _hintText;
    private SkeletonPlay? _sweep;

    /// <summary>Showing, or about to.</summary>
    public bool Visible { get; set; }

    /// <summary>0 to 1.</summary>
    public float Progress
    {
        set
        {
            _progressText?.Node.SetActive(true);
            _progressText?.Value = $"{(int)(Maths.Clamp01(value) * 100)}%";
        }
    }

    /// <summary>A routine that ends when the screen is covered.</summary>
    public IEnumerator Show()
    {
        if (!Visible)
        {
            Visible = true;
            Node.SetActive(true);
            if (_audioName != "") AudioPlayer.Play(_audioName + ".mp3");
            _sweep = _maskSpine?.Play(_animShow);
            if (_animIdle != "") _maskSpine?.Queue(_animIdle, loop: true);
        }

        if (_sweep is not null) yield return _sweep;
    }

    public void Hide()
    {
        if (!Visible) return;
        Visible = false;
        _sweep = _maskSpine?.Play(_animHide);
        ProgressHide();
        SetHintText("");
        ShowLoading(false);
        Run(Deactivate());
    }

    public void ProgressHide()
    {
        _progressText?.Value = "";
        _progressText?.Node.SetActive(false);
    }

    public void ShowLoading(bool show) => _loadingGO?.SetActive(show);

    public void SetHintText(string hint) => _hintText?.Value = hint;

    protected override void Awake()
    {
        _maskSpine = Node.Find("MaskSpine")?.Get<Skeleton>();
        _loadingGO = Node.Find("LoadingRoot");
        _progressText = Node.Find("Progress")?.Get<Text>();
        _hintText = Node.Find("Hint")?.Get<Text>();
        ShowLoading(false);
        ProgressHide();
        SetHintText("");
        Node.SetActive(false);
    }

    private IEnumerator Deactivate()
    {
        SkeletonPlay? own = _sweep;
        using (Hold.Input())
        {
            if (own is not null) yield return own;
        }

        if (!Visible && _sweep == own) Node.SetActive(false);
    }
}
