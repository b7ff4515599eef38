namespace Tidewarden.Client;

/// <summary>The place of the wheel challenge's bar, below the helm. It rises there while the event is shown.</summary>
public sealed class WheelEventBarAnchor : Component
{
    private const float Sunk = -40, RiseSeconds = 0.3f, Dived = -170, DiveSeconds = 0.4f;

    [Bound] private Node _transRoot = null!;

    private readonly Listeners _listeners = new();
    private WheelEventBar? _bar;
    private bool _visible;

    /// <summary>The bar makes room for the skin selector, which rises over its place. It comes back when the camera does.</summary>
    public void Dive()
    {
        if (!_visible) return;
        _visible = false;
        Tween.StopAll(_transRoot);
        _transRoot.Rect!.SlideYTo(Dived, DiveSeconds).Eased(Ease.InQuad).OnComplete(() => _transRoot.SetActive(false));
    }

    protected override void Awake()
    {
        _transRoot.SetActive(false);
        _listeners.On<string>(EventNames.RefreshActivityStatus, id =>
        {
            if (id == ActivityName.WheelEvent) CheckShowBar();
            else if (id == ActivityName.WheelLimitedTime && _visible) _bar?.ShowLimitedReward();
        });
        _listeners.On(EventNames.CameraStatus, CheckShowBar);
    }

    protected override void OnDestroy() => _listeners.Clear();

    // There is no bar in a seal round, where this is somebody else's wheel, nor in the skin selector.
    private void CheckShowBar()
    {
        bool isShown = ActivityCenterMgr.Instance?.IsActivityShow(ActivityName.WheelEvent) == true
            && Global.Camera?.Status != CameraStatus.Skin
            && WheelSealMgr.Instance.AttackStatus == WheelSealMgr.Status.Default;
        if (isShown == _visible) return;
        _visible = isShown;
        if (isShown) CoroutineProxy.Start(ShowBar());
        else _transRoot.SetActive(false);
    }

    private IEnumerator ShowBar()
    {
        if (_bar is null)
        {
            GameAssetRequest request = GameAssets.LoadAsync<Template>("WheelEvent/WheelEventBar");
            yield return request;
            if (IsDestroyed || request.As<Template>() is not { } template) yield break;
            _bar ??= template.Instantiate<WheelEventBar>(_transRoot);
        }

        if (!_visible) yield break;
        _transRoot.SetActive(true);
        _bar.Show();
        _bar.HideIcon();
        Tween.StopAll(_transRoot);
        _transRoot.Rect!.AnchoredPosition = new Vector2(0, Sunk);
        _transRoot.Rect.SlideYTo(0, RiseSeconds).OnComplete(_bar.ShowIconScale);
    }
}
