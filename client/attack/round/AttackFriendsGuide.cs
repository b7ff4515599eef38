namespace Tidewarden.Client;

/// <summary>Points at the shark, the first time that it could be loaded into the cannon.</summary>
[Guide(GuideID.AttackFriend)]
public sealed class AttackFriendsGuide() : ForceGuideBase(GuideID.AttackFriend)
{
    private const float PauseSeconds = 0.5f;

    private static bool SharkIsReady => PetMgr.Instance.GetData(PetID.shark).CanUseSkill;

    public static bool IsNeedGuide() => !GuideMgr.Instance.IsGuideFinish(GuideID.AttackFriend) && SharkIsReady;

    protected override IEnumerator MainGuide()
    {
        Listeners.On(EventNames.AttackSelect, Exit);
        yield return Guide();
        yield return base.MainGuide();
    }

    private IEnumerator Guide()
    {
        if (!SharkIsReady) yield break;
        GuideMgr.Instance.ReportGuide(Type);

        // The mask stays off. Any press removes the pointing finger, and a mask that came back with that would swallow the press.
        SetMaskActive(false);
        yield return WaitForTime(PauseSeconds);
        while (!UISkillSelector.Active)
        {
            // An attack that has failed offers no pet any more.
            if (AttackController.Instance.Status is AttackStatus.Inactive or AttackStatus.Backing) yield break;
            yield return null;
        }

        yield return WaitForTime(PauseSeconds);
        if (UISkillSelector.GetOptionByID(PetID.shark) is not { Children: [var button, ..] }) yield break;

        GuideMgr.Instance.SetTarget(GuideTargetID.SelectSharkSkill, button);
        yield return ShowFingerOutMask(GuideTargetID.SelectSharkSkill);
    }
}
