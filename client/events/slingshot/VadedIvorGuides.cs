namespace Tidewarden.Client;

/// <summary>From the main screen to the event's entrance.</summary>
[Guide(GuideID.VadedIvor)]
public sealed class VadedIvorGuide() : ActivityGuide(GuideID.VadedIvor)
{
    protected override IEnumerator MainGuide()
    {
        if (!ActivityCenterMgr.Instance.IsActivityShow(ActivityName.VadedIvor)) yield break;
        yield return StartActivityGuide(ActivityName.VadedIvor, GuideTargetID.VadedIvorBtn);
        ReportFinished();
    }
}

/// <summary>What the first, guided shots are about.</summary>
[Guide(GuideID.VadedIvorPlay)]
public sealed class VadedIvorPlayGuide() : ForceGuideBase(GuideID.VadedIvorPlay)
{
    protected override IEnumerator MainGuide()
    {
        yield return ShowDialogListOnMask(60);
    }
}
