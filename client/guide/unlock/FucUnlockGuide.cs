namespace Tidewarden.Client;

/// <summary>Points at the entrance at which the next function can be claimed.</summary>
[Guide(GuideID.FucUnlock)]
public sealed class FucUnlockGuide() : ForceGuideBase(GuideID.FucUnlock)
{
    private bool _followed;

    // The window that the click opens ends the task. Without that click nothing would.
    protected internal override void OnExitDone()
    {
        if (_followed || Global.gameStatus != GameStatus.Playing) return;
        if (HasLetGo) FucUnlockMgr.Instance.LeaveToPlayer();
        FucUnlockMgr.Instance.GuideTaskFinish();
    }

    protected override IEnumerator MainGuide()
    {
        yield return WaitForCanAtiveGuide();
        yield return ShowFingerWithMask(GuideTargetID.ActivityUnlockBtn);
        _followed = !IsExiting;
    }
}
