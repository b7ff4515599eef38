namespace Tidewarden.Client;

/// <summary>Points at the octopus in a round's selector, once it can help.</summary>
[Guide(GuideID.Usectopus)]
public sealed class UseOctopusGuide() : ForceGuideBase(GuideID.Usectopus)
{
    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        SetMaskActive(false);

        // Snacks that the player has just bought may be shown in front of the selector.
        while (RewardMgr.Instance.IsDisplayingReward) yield return null;

        // By now the player may have made a choice already.
        if (!UISkillSelector.Active || !PetMgr.Instance.GetData(PetID.octopus).CanUseSkill
            || UISkillSelector.GetOptionByID(PetID.octopus) is not { } option)
        {
            Exit();
            yield break;
        }

        GuideMgr.Instance.SetTarget(GuideTargetID.PetOctopus, option.Children[0]);
        yield return ShowFingerOutMask(GuideTargetID.PetOctopus);
        SetMaskActive(true);
        GuideMgr.Instance.ReportGuide(GuideID.Usectopus);
    }
}
