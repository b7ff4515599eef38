namespace Tidewarden.Client;

/// <summary>Holds the bars of entrances at both sides of the wheel, and slides them away together with the top bar.</summary>
public sealed class UIMainEntrance : UIWin
{
    private const float LeftShowPosX = 0, LeftHidePosX = -120, RightShowPosX = 0, RightHidePosX = 120;

    [Bound] private Rect _leftRectTrans = null!;
    [Bound] private Rect _rightRectTrans = null!;

    public static void ChangeVisible(Rect rectTrans, bool visible, float showPosX, float hidePosX)
    {
        Tween.StopAll(rectTrans.Node);
        Vector2 place = rectTrans.AnchoredPosition with { X = visible ? showPosX : hidePosX };
        Tween slide = rectTrans.SlideTo(place, Config.MainUITweenDuration);
        if (visible) rectTrans.ComeTo(place, slide);
    }

    [OnLogin(LoginStep.UIMainEntrance)]
    internal static IEnumerator Initialize() => UIManager.Instance.OpenWin(WinID.UIMainEntrance);

    protected override void OnWinEnable()
    {
        Listeners.On(GameStateMgr.Instance.UIMainVisible, Toggle);
        Listeners.On(EventNames.NewbieGuideFinish, () => Toggle(true));
        Toggle(GameStateMgr.Instance.UIMainVisible);
    }

    private void Toggle(bool value)
    {
        bool shown = value && !Global.userData.IsOnNoviceGuide;
        ChangeVisible(_leftRectTrans, shown, LeftShowPosX, LeftHidePosX);
        ChangeVisible(_rightRectTrans, shown, RightShowPosX, RightHidePosX);
    }
}
