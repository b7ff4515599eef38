namespace Tidewarden.Client;

/// <summary>Fades one piece of the top bar in or out by the page, the camera's view, and what a guide asks for.</summary>
public sealed class UIMainVisible : Component
{
    private const float TweenFadeDuration = 0.3f;

    [Bound] private Type _type;
    [Bound] private List<NavigationPageIndex> _showPages = [];
    [Bound] private List<CameraStatus> _hideCamStatus = [];

    private readonly Listeners _listeners = new();
    private CanvasGroup _canvasGroup = null!;
    private CameraStatus _cameraStatus;
    private bool _visible, _forceHide;

    public enum Type { None, Star, Money, Diamond, Menu }

    /// <summary>The argument of <see cref="EventNames.SetUIMainPropVisible"/>.</summary>
    public readonly record struct EventParam(List<Type> listType, bool visible);

    public void SetVisible()
    {
        bool visible = !_forceHide && _showPages.Contains((NavigationPageIndex)NavigationMgr.Instance.CurrentPageIndex)
            && !_hideCamStatus.Contains(_cameraStatus);
        if (visible == _visible) return;
        Tween.StopAll(_canvasGroup);
        _canvasGroup.FadeTo(visible ? 1 : 0, TweenFadeDuration);
        _canvasGroup.CatchesPointer = _visible = visible;
    }

    protected override void Awake()
    {
        _canvasGroup = Node.GetOrAdd<CanvasGroup>();
        _canvasGroup.Alpha = 0;
        _canvasGroup.CatchesPointer = false;
        _listeners.On<SelectPageChangeParam>(EventNames.OnSelectedPageChange, _ => SetVisible());
        _listeners.On<CameraStatus>(EventNames.CameraStatus, OnCameraStatus);
        _listeners.On<EventParam>(EventNames.SetUIMainPropVisible, OnForceHide);
        OnCameraStatus(Global.Camera?.Status ?? CameraStatus.None);
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void OnCameraStatus(CameraStatus status)
    {
        _cameraStatus = status;
        SetVisible();
    }

    private void OnForceHide(EventParam param)
    {
        if (!param.listType.Contains(_type)) return;
        _forceHide = !param.visible;
        SetVisible();
    }
}
