namespace Tidewarden.Client;

/// <summary>The button that skips the tutorial. It waits beside the screen, and goes for good where it may not be used.</summary>
public sealed class SkipButton : Component
{
    [Bound] public Rect button = null!;

    public Button SkipBtn => button.Node.Require<Button>();

    public Vector2 showPositon { get; private set; }

    public Vector2 hidePosition { get; private set; }

    /// <summary>For the end of a slide out.</summary>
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
        if (!GuideMgr.Instance.SkipGuideEnabled || !Global.userData.IsOnNoviceGuide && !button.Node.Active) Node.Destroy();
    }
}
