namespace Tidewarden.Client;

/// <summary>Points at the entrance at which the next function can be claimed.</summary>
[Guide(GuideID.FucUnlock)]
public sealed class FucUnlockGuide() : ForceGuideBase(GuideID.FucUnlock)
{
    protected override void OnLetGo() => FucUnlockMgr.Instance.LeaveToPlayer();

    protected override IEnumerator MainGuide()
    {
        yield return WaitForCanAtiveGuide();
        yield return ShowFingerWithMask(GuideTargetID.ActivityUnlockBtn);
    }
}
