using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class LeftDrawTests : SignedInTest
{
    private const string Party = "jump RazurLottery; click UIRazurLotteryPanel/Many";
    private const string Tree = "jump WishTree; click LargeBtn; wait 1; click Buttons/One";

    [Theory]
    [InlineData(Party, 1)] // under the running light
    [InlineData(Party, 1, "delay 1 4s gateway/rpc")] // before the answer
    [InlineData(Party, 1, "refuse 1 100041 gateway/rpc")]
    [InlineData(Tree, 0.3)]
    [InlineData(Tree, 1, "delay 1 4s wishTree/wish")]
    public void What_was_won_is_shown_and_counted_when_the_window_has_closed_first(string draw, double seconds, string fault = "mend")
    {
        SignIn("island 5 1 1 1 1 1", "unlock all", "guides-seen all", "activity start dodivUvozi 5d", "activity start wishTree 5d", "set razur 30",
            "set wishBall 5");
        Play.AllowError("ErrorCode");
        string[] steps = draw.Split(';');
        Do(steps[..^1]);
        Server(fault); // not before the draw: opening the window asks the server, too

        Do(steps[^1]);
        Play.Seconds(seconds);
        UIManager.Instance.CloseAllWinNotBottom();

        if (!fault.StartsWith("refuse")) Play.ClaimAll();
        Do("expect-owned razur wishBall money diamond tili heart");
    }

    private void Do(params string[] steps) => new Scenario("steps", steps).Run(Play);
}
