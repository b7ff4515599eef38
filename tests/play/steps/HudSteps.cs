using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The spin button, the guides and the entrances around the wheel.</summary>
public static class HudSteps
{
    [Step("expect-button", "the spin button is in this state: FingerUp, FingerDown or AutoPlay")]
    public static PlaySession ExpectButton(this PlaySession play, WheelButtonState state, double limit = PlaySession.DefaultLimit) =>
        play.Until(() => WheelButtonMgr.Instance.CurrentState == state, () => $"the button is {WheelButtonMgr.Instance.CurrentState}", limit);

    [Step("auto-play-guide", "gives the guide to auto play these settings (300|40|90|5), and lets it queue")]
    public static PlaySession AutoPlayGuide(this PlaySession play, string rest)
    {
        WheelButtonMgr.Instance.Data.InitGuideData(rest);
        WheelButtonMgr.Instance.CheckActiveGuide();
        return play;
    }

    [Step("activity", "puts an activity with a red dot into a bar of entrances; it ends after so many seconds, if they are given")]
    public static PlaySession Activity(this PlaySession play, string id, ActivityPosition position, int priority = 0, int seconds = 0)
    {
        var element = new System.Text.Json.Nodes.JsonObject { ["id"] = id, ["location"] = $"{(int)position}", ["priority"] = priority };
        if (seconds > 0) element["remainTime"] = seconds;
        var data = new ActivityData(element);
        ActivityCenterMgr.Instance.InsertAct(data);
        data.SetNoticeStatus(true);
        data.RefreshStatus(true);
        return play;
    }
}
