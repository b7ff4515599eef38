namespace Tidewarden.Client;

/// <summary>The intro film. It covers the whole game and silences its music; its object lives from the preparation to the film's end.</summary>
public sealed class CGUtils : Component
{
    private const string TemplatePath = "CG/CG";

    private static GameAssetRequest? _request;
    private static CGUtils? _instance;
    private static Action? _whenPrepared;

    [Bound] private Film _video = null!;
    [Bound] private Button _btnSkip = null!;

    /// <summary>Keeps the pointer from the game while the film plays.</summary>
    [Bound] private Node _cover = null!;

    private readonly BackInfo _back = new(nameof(CGUtils));
    private float _volume;

    static CGUtils()
    {
        World.Resetting += () =>
        {
            _request = null;
            _instance = null;
            _whenPrepared = null;
            IsPreparing = false;
        };
    }

    public static bool IsPlaying => _instance is { _video.IsPlaying: true };

    public static bool IsPreparing { get; private set; }

    /// <summary>The callback also comes when the film cannot be loaded.</summary>
    public static void Prepare(Action? callBack = null)
    {
        if (_instance is not null)
        {
            callBack?.Invoke();
            return;
        }

        _whenPrepared += callBack;
        if (!IsPreparing) CoroutineProxy.StartWithoutStop(Load());
    }

    /// <summary>A film that cannot be loaded is over at once.</summary>
    /// <param name="delaySkip">Seconds until it can be skipped.</param>
    public static void Play(float delaySkip)
    {
        Prepare(() =>
        {
            if (!IsPlaying) _instance?.Run(_instance.PlayVideo(delaySkip));
        });
    }

    /// <summary>Ends the film, when the player skips it or when it has run out.</summary>
    public void OnBtnSkipClick()
    {
        if (_instance != this) return;
        _video.Stop();
        EventCenter.Invoke(EventNames.CloseWindow, _back);
        AudioPlayer.Instance.ChangeAudioVolume(_volume, AudioType.Music);
        Node.DestroyNow();
    }

    protected override void Awake()
    {
        Node.KeptAcrossScenes = true;
        _btnSkip.Clicked += OnBtnSkipClick;
        _btnSkip.Node.SetActive(false);
        _cover.SetActive(false);
    }

    protected override void OnDestroy()
    {
        if (_instance == this) Release();
    }

    private static void Release()
    {
        _request?.Unload();
        _request = null;
        _instance = null;
    }

    private static IEnumerator Load()
    {
        IsPreparing = true;
        _request = GameAssets.LoadAsync<Template>(TemplatePath);
        yield return _request;
        Log.Guard(static () =>
        {
            _instance = _request.As<Template>()?.Instantiate<CGUtils>();
            _instance?._video.Prepare();
        });
        if (_instance is null) Release();
        else if (!_instance._video.IsPrepared) _instance.Node.DestroyNow();

        Action? waiting = _whenPrepared;
        IsPreparing = false;
        _whenPrepared = null;
        waiting?.Invoke();
    }

    private IEnumerator PlayVideo(float delaySkip)
    {
        _cover.SetActive(true);
        _video.Volume = Settings.music;
        _video.Play();
        _back.close = () =>
        {
            if (_btnSkip.Node.Active) OnBtnSkipClick();
        };
        EventCenter.Invoke(EventNames.OpenWindow, _back);

        double skipAt = _video.Length > delaySkip ? Time.ExactNow + delaySkip : double.MaxValue;
        while (IsPlaying)
        {
            SilenceMusic();
            _btnSkip.Node.SetActive(Time.Reached(skipAt));
            yield return null;
        }

        OnBtnSkipClick();
    }

    // In every frame: at the game's start the music begins after the film has.
    private void SilenceMusic()
    {
        float volume = AudioPlayer.Instance.GetMusicVolume();
        if (volume <= 0) return;
        _volume = volume;
        AudioPlayer.Instance.ChangeMusicVolume(0);
    }
}
