using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class CoveredRewardTests : SignedInTest
{
    [Theory]
    [InlineData("send wheelCard")]
    [InlineData("reward money 500 tili 3")]
    [InlineData("reward-as chest money 500")]
    public void Cards_and_chest_make_way_for_a_dialog_and_come_back(string step)
    {
        SignIn();
        new Scenario(step, [step, "wait 3"]).Run(Play);
        Assert.True(IsAnythingAboveTheInterface());

        Play.Send("ServerMsg confirm").Seconds(1);
        Assert.False(IsAnythingAboveTheInterface());

        Play.Click("UISmallWin/LargeBtn").Seconds(1);
        Assert.True(IsAnythingAboveTheInterface());
    }

    private static bool IsAnythingAboveTheInterface() =>
        AboveUI.Root!.AllBelow<Renderer>().Any(renderer => renderer.IsRunning && Global.AboveUICamera!.Mask.Has(renderer.Node.Layer));
}
