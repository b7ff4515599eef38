namespace Tidewarden.Client;

/// <summary>Fills the image of its node from an address, and gives it the picture's size.</summary>
public sealed class UICdnImage : Component
{
    [Bound] private string _urlPath = "";
    [Bound] private bool _showLoading = true;
    [Bound] private bool _hideBeforeLoad = true;
    [Bound] private int _timeOutSec = DownloadHelper.DownloadTextureTimeoutSec;

    private bool _loadSucc;
    private int _loadsStarted;
    private Action<bool>? _onDownloadComplete;

    public Image? Image => field ??= Node.Get<Image>();

    /// <summary>Setting the address of the shown picture only reports success again. Of two loads under way, only the later one counts.</summary>
    public string Url
    {
        get => _urlPath;
        set
        {
            if (_loadSucc && value == _urlPath)
            {
                Report(true);
                return;
            }
            _urlPath = value;
            LoadImage();
        }
    }

    /// <summary>Told how each load has ended, but for one that a later load has overtaken.</summary>
    public void SetDownloadCompleteCallback(Action<bool>? cb) => _onDownloadComplete = cb;

    // An image that got its address while it was switched off wakes up during that load, and must not start another one.
    protected override void Awake()
    {
        if (_urlPath != "" && _loadsStarted == 0) LoadImage();
    }

    private void LoadImage()
    {
        _loadSucc = false;
        _loadsStarted++;
        Routine load = CoroutineProxy.Start(Load(_loadsStarted));
        if (_showLoading && !load.IsDone) GameStateUtils.ActiveLoadingUntil(load);
    }

    private IEnumerator Load(int number)
    {
        Texture? texture = null;
        if (Image is not null && !string.IsNullOrEmpty(_urlPath))
        {
            Node.SetActive(!_hideBeforeLoad);
            yield return DownloadHelper.DownloadTexture(_urlPath, downloaded => texture = downloaded, _timeOutSec);
            if (IsDestroyed || number != _loadsStarted) yield break;
        }

        if (texture is not null)
        {
            Image!.Sprite = new Sprite(texture);
            Image.SetNativeSize();
        }
        Report(texture is not null);
    }

    private void Report(bool success)
    {
        _loadSucc = success;
        Node.SetActive(success || !_hideBeforeLoad);
        _onDownloadComplete?.Invoke(success);
    }
}
