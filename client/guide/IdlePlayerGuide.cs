namespace Tidewarden.Client;

/// <summary>Leads an idle player to something worth doing, on another page if need be. Any press ends it.</summary>
public abstract class IdlePlayerGuide(GuideID type) : OptionalGuideBase(type)
{
    private bool _isSwiping;

    protected internal override void OnExitDone()
    {
        base.OnExitDone();
        GameGeneralMiniLogicMgr.Instance.CheckIdleGuide(GameStateMgr.Instance.ContentEnabled);
    }

    /// <summary>A routine: has the player swipe until the page is there.</summary>
    protected IEnumerator SwipeUntil(Func<bool> isThere, bool isLeft)
    {
        yield return ShowSwipe(isLeft, isMask: false);
        _isSwiping = true;
        while (!isThere()) yield return null;
        _isSwiping = false;
    }

    protected override bool IsPause() => !_isSwiping && !GameStateMgr.Instance.ContentEnabled;
}
