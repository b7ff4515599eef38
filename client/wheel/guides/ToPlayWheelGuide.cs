namespace Tidewarden.Client;

/// <summary>Leads an idle player who has energy left to the spin button. Any press ends it.</summary>
[Guide(GuideID.ToPlayWheel)]
public sealed class ToPlayWheelGuide() : OptionalGuideBase(GuideID.ToPlayWheel)
{
    private bool _isSwiping;

    protected internal override void OnExitDone()
    {
        base.OnExitDone();
        GameGeneralMiniLogicMgr.Instance.CheckIdleGuide(GameStateMgr.Instance.ContentEnabled);
    }

    protected override IEnumerator MainGuide()
    {
        Listeners.On(EventNames.OnButtonClick, Exit);
        if (!NavigationMgr.Instance.IsOnWheelPage)
        {
            _isSwiping = true;
            yield return ShowSwipe(isLeft: false, isMask: false);
            while (!NavigationMgr.Instance.IsOnWheelPage) yield return null;
            _isSwiping = false;
        }

        yield return ShowFingerOutMask(GuideTargetID.Wheel);
    }

    protected override bool IsPause() => !_isSwiping && !GameStateMgr.Instance.ContentEnabled;
}
