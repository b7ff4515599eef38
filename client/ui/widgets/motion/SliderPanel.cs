namespace Tidewarden.Client;

/// <summary>A panel that slides in from above. Its template has it in the place where it is shown; it begins hidden.</summary>
public sealed class SliderPanel : Component, ISliderPanel
{
    private const float SlideDelay = 0.2f, SlideSeconds = 0.23f, StretchSeconds = 0.67f;

    /// <summary>Its node is switched off while it is hidden; then let something else run <see cref="Show"/>.</summary>
    [Bound] public bool autoActive;

    /// <summary>A second part, which stretches by a curve of its own.</summary>
    [Bound] public Node? head;

    private float _panelHeight, _raised;
    private Vector3 _showPosition;

    public bool visible { get; private set; }

    public bool IsAway { get; private set; }

    public IEnumerator Show() => SetVisible(true);

    public IEnumerator Hide() => SetVisible(false);

    protected override void Awake()
    {
        _panelHeight = Rect.Height;
        _showPosition = Node.LocalPosition;
        Raise(1);
    }

    private IEnumerator SetVisible(bool show)
    {
        if (visible == show) yield break;
        visible = show;
        if (autoActive) Node.SetActive(true);
        AudioPlayer.Play(show ? "PanelShow.mp3" : "PanelHide.mp3");

        Tween.StopAll(this);
        Curve panelCurve = CurveRecord.GetCurve(show ? "sliderPanelShow" : "sliderPanelHide");
        Curve headCurve = CurveRecord.GetCurve(show ? "sliderHeadShow" : "sliderHeadHide");
        Tween.To(0, 1, StretchSeconds, time =>
        {
            Node.LocalScale = Node.LocalScale with { Y = panelCurve.Evaluate(time) };
            head?.LocalScale = Node.LocalScale with { Y = headCurve.Evaluate(time) };
        }).Eased(Ease.Linear).For(this);
        Tween slide = Tween.To(_raised, show ? 0 : 1, SlideSeconds, Raise).Eased(Ease.Linear).Delayed(SlideDelay).For(this);
        if (show) Rect.ComeTo(Rect.AnchoredPosition + (_showPosition - Node.LocalPosition).XY(), slide);
        yield return slide.OnComplete(() => Node.SetActive(autoActive ? show : Node.Active));
    }

    private void Raise(float share)
    {
        _raised = share;
        Node.LocalPosition = _showPosition + Vector3.UnitY * _panelHeight * share;
        IsAway = share >= 1;
    }
}
