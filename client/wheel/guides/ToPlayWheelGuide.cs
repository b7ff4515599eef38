namespace Tidewarden.Client;

/// <summary>Leads an idle player who has energy left to the spin button.</summary>
[Guide(GuideID.ToPlayWheel)]
public sealed class ToPlayWheelGuide() : IdlePlayerGuide(GuideID.ToPlayWheel)
{
    protected override IEnumerator MainGuide()
    {
        Listeners.On(EventNames.OnButtonClick, Exit);
        if (!NavigationMgr.Instance.IsOnWheelPage)
            yield return SwipeUntil(static () => NavigationMgr.Instance.IsOnWheelPage, isLeft: false);
        Listeners.On(EventNames.OnSelectedPageChange, Exit);
        yield return ShowFingerOutMask(GuideTargetID.Wheel);
    }
}
