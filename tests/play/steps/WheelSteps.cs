using Tidewarden.Client;

namespace Tidewarden.Play;

public static class WheelSteps
{
    [Step("spin", "starts a spin without the button; it stops on this sector type or number, if one is given")]
    public static PlaySession Spin(this PlaySession play, string result = "")
    {
        play.ExpectWheelFree();
        if (result != "") play.Server.Control.Run("next-spin " + result);
        Wheel.Instance!.PlayWheel();
        return play;
    }

    [Step("expect-landing", "waits until the wheel, which is turning, has come to rest")]
    public static PlaySession ExpectLanding(this PlaySession play, double limit = PlaySession.DefaultLimit) =>
        play.Until(() => !Wheel.Instance!.wheelRotate.IsSpinning, () => "the wheel still turns", limit);

    [Step("expect-wheel-free", "no spin is running, and nothing holds the content, the spin button or the display")]
    public static PlaySession ExpectWheelFree(this PlaySession play, double limit = PlaySession.DefaultLimit) =>
        play.Until(() => Holders() == "", () => "the wheel is still held: " + Holders(), limit);

    private static string Holders()
    {
        GameStateMgr states = GameStateMgr.Instance;
        string channels = string.Join(' ', new[] { states.ContentEnabled, states.WheelButonEnabled, states.UIMainVisible }.Select(s => s.GetChangedChannels()));
        return (Wheel.Instance is { IsPlaying: false } ? channels : "IsPlaying " + channels).Trim();
    }
}
