namespace Tidewarden.Client;

/// <summary>The small mark over an island that is being downloaded. A short download never shows it.</summary>
public sealed class IslandLoading : Component
{
    public const float DelayShowDuration = 0.8f;

    [Bound] private Text _text = null!;
    [Bound] private Node _imgGo = null!;

    private Routine? _delayShowLoadingCo;
    private bool _canShowLoading;
    private int _shownPercent = -1;

    /// <summary>To be called every frame of the download.</summary>
    public void Show(float progress)
    {
        if (_canShowLoading)
        {
            EnableUI(true);
            int percent = (int)(progress * 100);
            if (percent == _shownPercent) return;
            _shownPercent = percent;
            _text.Value = $"{percent}%";
        }
        else if (_delayShowLoadingCo is not { IsDone: false })
        {
            Node.SetActive(true);
            _delayShowLoadingCo = Run(Utils.DelayInvoke(() => _canShowLoading = true, DelayShowDuration));
        }
    }

    public void Hide()
    {
        _canShowLoading = false;
        StopDelayCoRoutine();
        EnableUI(false);
        Node.SetActive(false);
    }

    public void EnableUI(bool enable)
    {
        _imgGo.SetActive(enable);
        _text.Node.SetActive(enable);
    }

    public void StopDelayCoRoutine() => _delayShowLoadingCo?.Stop();

    protected override void Awake() => EnableUI(false);
}
