namespace Tidewarden.UnitTests;

public sealed class EventEndTests : PayTest
{
    [Theory]
    [InlineData("happy", "ActivityConsume", "UIActivityConsume")]
    [InlineData("SingleRecharge", "SingleRecharge", "UISingleRecharge")]
    [InlineData("bigPack", "BigPack", "UIBigPack")]
    [InlineData("passMedal", "Pass", "UIPass")]
    [InlineData("fruit", "IndentMission", "UIIndentMission")]
    [InlineData("dodivUvozi", "RazurLottery", "UIRazurLotteryPanel")]
    [InlineData("guardCardExchange", "GuardCardExchange", "UIGuardCardBoxExchange")]
    public void The_window_of_an_event_that_ends_closes_and_says_why(string activity, string jump, string window)
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", $"activity start {activity} 40s");
        Do($"jump {jump}; expect-window {window}; expect-text TopTip \"Time's up\" 60; expect-no {window}; expect-game; expect-wheel-free");
    }

    [Fact]
    public void A_payment_under_way_keeps_its_window_until_it_has_come_to_its_end()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start passMedal 40s");
        Do("jump Pass; wait 2; click Action/Button; expect-window UIPassBuyPass; wait 1; click UIPassBuyPass/Buy; expect StoreSheet; wait 45; expect UIPassBuyPass");
        Do("click Sheet/No; expect-no UIPassBuyPass; expect-no UIPass; expect-game; expect-wheel-free");
    }
}
