namespace Tidewarden.Client;

/// <summary>Shows nothing: the main screen is gone for a frame, and comes back as it is now.</summary>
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
