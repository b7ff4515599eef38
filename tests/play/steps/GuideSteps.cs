using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>Guides, and what a player does under them.</summary>
public static class GuideSteps
{
    public const string Dialog = "UIGuide/DialogPlace/Container", Finger = "UIGuide/Click/Finger";

    [Step("guide", "starts a guide, with a number as its argument if one is given")]
    public static PlaySession Guide(this PlaySession play, GuideID id, int argument = 0)
    {
        GuideMgr.Instance.ActiveGuide(id, id == GuideID.Story ? new[] { argument } : argument);
        return play;
    }

    [Step("read-dialog", "waits for a guide's dialog, with these words in it if any are given, and clicks it away")]
    public static PlaySession ReadDialog(this PlaySession play, string rest = "")
    {
        play.Expect(Dialog + "/Next");
        if (rest != "") play.ExpectText(Dialog, rest, 0);
        Vector2 place = NodeSearch.Find(Dialog + "/Label")!.ScreenCenter;
        return play.ClickAt(place.X, place.Y).Frames(2);
    }

    [Step("follow-finger", "waits until a guide's finger stands still, on this target if one is named, and clicks where it points")]
    public static PlaySession FollowFinger(this PlaySession play, GuideTargetID target = GuideTargetID.None)
    {
        Vector2 place = new(float.NaN);
        play.Until(() => NodeSearch.Find(Finger) is { } finger && (target == GuideTargetID.None || PointedAt == target)
            && Vector2.Distance(place, place = finger.ScreenPosition) < 0.5f && GameStateMgr.Instance.InputEnabled,
            () => $"the finger points at {PointedAt}, and input is held by \"{GameStateMgr.Instance.InputEnabled.GetChangedChannels()}\"");
        return play.ClickAt(place.X, place.Y).Frames(2);
    }

    [Step("expect-no-guide", "no guide runs, and its mask has gone")]
    public static PlaySession ExpectNoGuide(this PlaySession play, double limit = PlaySession.DefaultLimit) =>
        play.Until(static () => !GuideMgr.Instance.IsGuidingIncludeOptional && NodeSearch.Find("UIGuide/Mask") is null,
            static () => $"the guide {UIGuide.CurrentGuide} runs", limit);

    /// <summary>None while no finger is seen.</summary>
    public static GuideTargetID PointedAt =>
        NodeSearch.Find(Finger)?.GetAbove<GuideFinger>()?.target?.configItem?.TargetID ?? GuideTargetID.None;
}
