namespace Tidewarden.Client;

/// <summary>The two panels over the chart: the back button at the left, the progress at the top.</summary>
public sealed class UIMapAerialViewContainerUI : Component
{
    public Action? OnButtonGoBackClickHander;

    [Bound] private Rect? _rtLeftRoot = null;
    [Bound] private Rect? _rtTopRoot = null;
    [Bound] private Button _buttonGoBack = null!;

    public void SlideShowOrHide(bool isShow, bool directly)
    {
        Slide(_rtLeftRoot, isShow ? Vector2.Zero : new Vector2(-150, 0), directly);
        Slide(_rtTopRoot, isShow ? Vector2.Zero : new Vector2(0, 220), directly);
    }

    protected override void Awake() => _buttonGoBack.Clicked += () => OnButtonGoBackClickHander?.Invoke();

    private static void Slide(Rect? panel, Vector2 to, bool directly)
    {
        if (panel is null) return;
        Tween.StopAll(panel.Node);
        if (directly) panel.AnchoredPosition = to;
        else panel.SlideTo(to, Config.MainUITweenDuration);
    }
}
