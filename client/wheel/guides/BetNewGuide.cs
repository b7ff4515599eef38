namespace Tidewarden.Client;

/// <summary>Explains the bet, and has the player press its button.</summary>
[Guide(GuideID.Bet)]
public sealed class BetNewGuide() : ForceGuideBase(GuideID.Bet)
{
    private const int Introduction = 151;

    protected override IEnumerator MainGuide()
    {
        EventCenter.Invoke(EventNames.BetMultipleNewGuideStarting);
        yield return ShowDialogListOnMask(Introduction);
        yield return ShowFinger(GuideTargetID.BetMultipleButton, darken: true);
        GuideMgr.Instance.ReportGuide(Type);
    }
}
