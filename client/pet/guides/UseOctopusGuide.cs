namespace Tidewarden.Client;

/// <summary>Points at the octopus in a round's selector, once it can help. It comes again until the player has called it.</summary>
[Guide(GuideID.Usectopus)]
public sealed class UseOctopusGuide() : ForceGuideBase(GuideID.Usectopus)
{
    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        if (!PetMgr.Instance.GetData(PetID.octopus).CanUseSkill || UISkillSelector.GetOptionByID(PetID.octopus) is not { } option)
        {
            Exit();
            yield break;
        }

        GuideMgr.Instance.SetTarget(GuideTargetID.PetOctopus, option.Children[0]);
        SetMaskActive(false);
        yield return ShowFingerOutMask(GuideTargetID.PetOctopus);
        SetMaskActive(true);
        GuideMgr.Instance.ReportGuide(GuideID.Usectopus);
    }
}
