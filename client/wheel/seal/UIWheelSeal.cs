namespace Tidewarden.Client;

/// <summary>The button that throws the seal, when it is clicked or pulled down. Its open parameter is the thrower.</summary>
public sealed class UIWheelSeal : UIWin
{
    private const float DotSeconds = 0.2f;

    [Bound] private Rect _rectBtn = null!;
    [Bound] private Node _guideLine = null!;

    /// <summary>The button and the words around it.</summary>
    [Bound] private CanvasGroup _controls = null!;

    private List<Image> _line = [];
    private WheelSealPlatform? _platform;
    private Routine? _showingLine;
    private bool _isHeld, _attacked;

    /// <summary>Whether a pointer that has left the button did so through its lower side.</summary>
    internal static bool IsDownward(Vector2 fromMiddle) => -fromMiddle.Y > Math.Abs(fromMiddle.X);

    protected override void OnAwake()
    {
        _line = _guideLine.AllBelow<Image>();
        EventTriggerListener trigger = EventTriggerListener.Get(_rectBtn.Node);
        trigger.onDown = _ => OnDown();
        trigger.onExit = _ => OnExit();
        trigger.onUp = _ => _isHeld = false;
        trigger.onClick = _ => OnClick();
    }

    protected override void OnOpen(object? openParams)
    {
        _attacked = false;
        _isHeld = false;
        _platform = openParams as WheelSealPlatform;
        HideLine();
        if (UserPrefs.HasKey(PrefsKeys.SealGuideLine)) return;
        UserPrefs.SetInt(PrefsKeys.SealGuideLine, 1);
        _showingLine = Run(ShowLine());
        GuideMgr.Instance.SetTarget(GuideTargetID.WheelSeal, _rectBtn.Node);
        GuideMgr.Instance.ActiveGuide(GuideID.WheelSeal);
    }

    protected override void OnClose()
    {
        base.OnClose();
        EndGuide();
    }

    private static void EndGuide()
    {
        if (GuideMgr.Instance.IsOptionalGuideingById(GuideID.WheelSeal)) GuideMgr.Instance.ExitCurrentGuide();
    }

    private void HideLine() => _line.ForEach(dot => dot.Alpha = 0);

    private IEnumerator ShowLine()
    {
        while (true)
        {
            for (int next = _line.Count - 1; next >= 0; next--)
            {
                yield return Wait.Seconds(DotSeconds);
                _line[next].Alpha = 1;
            }

            yield return Wait.Seconds(DotSeconds);
            HideLine();
        }
    }

    private void OnDown()
    {
        _isHeld = true;
        if (!_attacked) _platform?.PlayAnim(WheelSealPlatform.Down);
    }

    // A mouse also leaves a button that it has only passed over.
    private void OnExit()
    {
        if (_attacked || !_isHeld) return;
        if (IsDownward(Input.PointerPosition - _rectBtn.Node.ScreenPosition)) OnClick();
        else _platform?.PlayAnim(WheelSealPlatform.Jump);
    }

    private void OnClick()
    {
        if (_attacked || WheelSealMgr.Instance.Target is not { } target) return;
        _attacked = true;
        EndGuide();
        _showingLine?.Stop();
        HideLine();
        _controls.FadeTo(0, DotSeconds);
        GameStateUtils.DisableInputUntil(WheelSealMgr.Instance.Attack(target));
    }
}

/// <summary>Points at the button in the player's first seal round.</summary>
[Guide(GuideID.WheelSeal)]
public sealed class WheelSealGuide() : OptionalGuideBase(GuideID.WheelSeal)
{
    protected override IEnumerator MainGuide() => ShowFingerOutMask(GuideTargetID.WheelSeal);

    protected override bool IsPause() => AttackTargetPanel.Instance?.SliderPanelVisible == true;
}
