namespace Tidewarden.Client;

/// <summary>Explains the bet, and has the player press its button.</summary>
[Guide(GuideID.Bet)]
public sealed class BetNewGuide() : ForceGuideBase(GuideID.Bet)
{
    private const int Introduction = 151;

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        if (BetData.SavedMultiple > 1)
        {
            // Somebody who bets knows how, and from the highest bet the finger would lead back to the lowest.
            ReportFinished();
            yield break;
        }

        EventCenter.Invoke(EventNames.BetMultipleNewGuideStarting);
        yield return ShowDialogListOnMask(Introduction);
        yield return ShowFingerWithMask(GuideTargetID.BetMultipleButton);
        ReportFinished();
    }
}
