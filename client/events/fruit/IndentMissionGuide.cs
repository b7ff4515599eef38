namespace Tidewarden.Client;

/// <summary>Explains the market stall at its first opening.</summary>
[Guide(GuideID.IndentMission)]
public sealed class IndentMissionGuide() : ForceGuideBase(GuideID.IndentMission)
{
    protected override IEnumerator MainGuide()
    {
        yield return ShowDialogListOnMask(230);
        yield return ShowDialogListMaskTarget(GuideTargetID.IndentMissions, 231);
        yield return ShowDialogListMaskTarget(GuideTargetID.IndentMissionBox, 232);
        yield return ShowDialogListMaskTarget(GuideTargetID.IndentMissionTrade, 233);
        GuideMgr.Instance.ReportGuide(Type);
    }
}
