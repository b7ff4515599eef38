namespace Tidewarden.Client;

/// <summary>Explains nothing: it only hides the main screen for one frame and shows it again.</summary>
[Guide(GuideID.WheelEventNovice)]
public sealed class WheelEventNoviceGuide() : ForceGuideBase(GuideID.WheelEventNovice)
{
    protected override IEnumerator MainGuide()
    {
        GameState mainScreen = GameStateMgr.Instance.UIMainVisible;
        mainScreen.SetValue(false, GameStateChannel.WheelEvent);
        yield return null;
        mainScreen.SetValue(true, GameStateChannel.WheelEvent);
    }
}
