namespace Tidewarden.Client;

/// <summary>Names the highest bet on offer under the bet button, and announces it in a bubble when it changes.</summary>
public sealed class WheelBetMultipleIndicator : Component
{
    private const string TRIGGER_SHOW = "Show", TRIGGER_SHOWAGAIN = "ShowAgain", TRIGGER_LOOP = "Loop";

    [Bound] private Text _multipleText = null!;
    [Bound] private Text _multipleTips = null!;
    [Bound] private Animator _betAni = null!;
    [Bound] private CanvasGroup _canvas = null!;

    private readonly Listeners _listeners = new();
    private bool _hasChangeState;

    // The camera is not asked: at the login and after a round it reaches the wheel later, and nothing would show the indicator then.
    private static bool MayShow => BetData.IsUnlocked && NavigationMgr.Instance.CurrentPageIndex == (int)NavigationPageIndex.Wheel;

    public void SetIndicator(bool playAni)
    {
        SetVisible(MayShow);
        After(0.3f, WriteTexts);
        if (playAni && BetData.IsUnlocked) OnShowAniComplete();
    }

    public void PlayBetAni()
    {
        _betAni.ResetTrigger(TRIGGER_LOOP);
        _betAni.SetTrigger(_hasChangeState ? TRIGGER_SHOWAGAIN : TRIGGER_SHOW);
        _hasChangeState = true;
    }

    /// <summary>For the clip's event.</summary>
    public void OnShowAniComplete()
    {
        _betAni.SetTrigger(TRIGGER_LOOP);
        _hasChangeState = true;
    }

    protected override void Awake()
    {
        _canvas.Alpha = 0;
        _listeners.On(EventNames.OnSelectedPageChange, OnPageChange);
        _listeners.On<bool>(EventNames.WheelAutoPlayGuideChange, shown => SetVisible(shown && MayShow));
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void WriteTexts() => _multipleText.Value = _multipleTips.Value = Language.GetText("HighLevelMultiple.Tips", BetData.UnlockedMultiple);

    private void SetVisible(bool visible)
    {
        Tween.StopAll(_canvas);
        _canvas.Alpha = visible ? 1 : 0;
    }

    private void OnPageChange()
    {
        Tween.StopAll(_canvas);
        if (MayShow) _canvas.FadeTo(1, 0.5f).Delayed(0.4f);
        else _canvas.Alpha = 0;
    }
}
