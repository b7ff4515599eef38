using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>What a spin writes late must not undo a total that the server has sent in the meantime.</summary>
public sealed class GiftUnderSpinTests : WheelTest
{
    [Theory]
    [InlineData("tili")]
    [InlineData("shield")]
    public void A_gift_that_comes_while_the_result_is_shown_stays_counted(string sector)
    {
        Play.Spin("shield").ExpectWheelFree().Spin("shield").ExpectWheelFree().Seconds(2);
        Play.Spin(sector).ExpectLanding().Reward("tili 7").Seconds(5);

        Play.Claim().ExpectWheelFree().ExpectLedger();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_failed_spin_gives_nothing_back_on_top_of_a_gift(bool inWindow)
    {
        Play.AllowError(SpinPath);
        Server($"drop 2 {SpinPath}");
        Play.Spin().Grant("tili 7").Display(inWindow);
        Play.Seconds(4);
        if (inWindow) Play.Claim();

        Play.ExpectWheelFree().ExpectLedger();
    }
}
