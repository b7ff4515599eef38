namespace Tidewarden.Client;

/// <summary>Leads into the mine, which has just opened, through the first claim and the first grade.</summary>
[Guide(GuideID.OreIsland)]
public sealed class OreIslandGuide() : ForceGuideBase(GuideID.OreIsland)
{
    /// <summary>The first grade is free, and the next one costs a fortune: nobody is led into that.</summary>
    private static bool HasGrade => SavingPotMgr.Instance.Data is { Level: > 0 };

    protected override IEnumerator MainGuide()
    {
        Listeners.On<string>(EventNames.RequestFail, path =>
        {
            if (path == URLs.GetMapGoldInfo) Exit();
        });
        yield return base.MainGuide();
        if (!HasGrade) yield return LeadToFirstGrade();
        ReportFinished();
    }

    private IEnumerator LeadToFirstGrade()
    {
        if (!NavigationMgr.Instance.IsOnBuildPage) yield return ShowFingerWithMask(GuideTargetID.NaviBuild);
        yield return ShowFingerWithMask(GuideTargetID.SavingPot);
        yield return WaitForCameraStatus(CameraStatus.SavingPot);
        yield return WaitForFingerTargetRegister(GuideTargetID.MapGoldClaimBtnn);
        yield return WaitForTime(0.2f);
        yield return Press(GuideTargetID.MapGoldClaimBtnn);
        if (HasGrade) yield break;
        yield return WaitForTime(0.5f);
        yield return WaitForFingerTargetRegister(GuideTargetID.MapGoldUpgradeLevelBtn);
        yield return Press(GuideTargetID.MapGoldUpgradeLevelBtn);
        yield return WaitForFingerTargetRegister(GuideTargetID.MapGoldUpgradeEnsureBtn);
        yield return Press(GuideTargetID.MapGoldUpgradeEnsureBtn);
    }

    /// <summary>A button that takes no press, such as the claim's over an empty store, would hold the guide for ever.</summary>
    private IEnumerator Press(GuideTargetID target)
    {
        if (GuideMgr.Instance.GetTarget(target)?.transform.GetBelow<Button>() is { Interactable: false }) yield break;
        yield return ShowFingerWithMask(target);
    }
}
