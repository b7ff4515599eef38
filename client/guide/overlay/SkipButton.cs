namespace Tidewarden.Client;

/// <summary>
/// The button that skips the tutorial. It slides in while the player rests at the wheel or on the island, and goes for good where it may
/// not be used.
/// </summary>
public sealed class SkipButton : Component
{
    private const float SlideSeconds = 0.3f;

    [Bound] public Rect button = null!;

    private bool _isShown;

    public Button SkipBtn => button.Node.Require<Button>();

    public Vector2 showPositon { get; private set; }

    public Vector2 hidePosition { get; private set; }

    /// <summary>Called when the button has slid out.</summary>
    public void OnHideComplete() => button.Node.SetActive(false);

    protected override void Start()
    {
        button.Node.SetActive(false);
        showPositon = button.AnchoredPosition;
        button.AnchoredPosition = hidePosition = showPositon + new Vector2(button.Width, 0);
    }

    protected override void Update()
    {
        if (Global.gameStatus != GameStatus.Playing) return;
        if (!GuideMgr.Instance.SkipGuideEnabled || !Global.userData.IsOnNoviceGuide && !button.Node.Active)
        {
            Node.Destroy();
            return;
        }

        // Not during a spin, a round or the farewell to an island: in the tutorial these follow its script, and could not go on without it.
        bool isDue = Global.userData.IsOnNoviceGuide && GameStateMgr.Instance.UIMainVisible && TaskPredicate.IsAlmostPlayOrIsland()
            && Wheel.Instance is { IsPlaying: false } && !CGUtils.IsPlaying; // a film has its own skip button
        if (isDue != _isShown) Slide(isDue);
    }

    private void Slide(bool isIn)
    {
        _isShown = isIn;
        Tween.StopAll(button.Node);
        if (isIn) button.Node.SetActive(true);
        Tween slide = button.SlideTo(isIn ? showPositon : hidePosition, SlideSeconds);
        if (!isIn) slide.OnComplete(OnHideComplete);
    }
}
