using Tidewarden.Client;

namespace Tidewarden.Play;

public static class WheelEventSteps
{
    private static int Counted =>
        ActivityCenterMgr.Instance.GetActDataByID(ActivityName.WheelEvent) is ActDataWheelEvent data ? data.TotalGainedValue : -1;

    [Step("expect-event-points", "the client has counted as many points of the wheel challenge as the server, and so many")]
    public static PlaySession ExpectEventPoints(this PlaySession play, int points) => play.Until(
        () => Counted == points && play.Server.Control.Run("wheel-event-points") == $"{points}",
        () => $"the client counts {Counted} points and the server {play.Server.Control.Run("wheel-event-points")}");
}
