using Tidewarden.Play;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

public sealed class EventEndTests : PayTest
{
    /// <summary>All that lead somewhere and leave nothing behind.</summary>
    public static TheoryData<string, JumpType> Events =>
    [
        .. new Tables(null).Rows<ActivityRow>("Activities").Where(row => row is { IsStanding: false, After: 0, Jump: not 0 })
            .Select(row => (row.Id, (JumpType)row.Jump)),
    ];

    private static bool IsOnMainScreen => !PopupMgr.Instance.PopupActive && Global.Camera is { Status: CameraStatus.Wheel, IsPlaying: false };

    [Theory]
    [MemberData(nameof(Events))]
    public void The_window_of_an_event_that_ends_closes_and_says_why(string activity, JumpType jump)
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", $"activity start {activity} 40s");
        Play.Jump(jump).Seconds(1);
        bool isWindow = !IsOnMainScreen;
        Assert.True(isWindow || !NavigationMgr.Instance.IsOnWheelPage, "it leads nowhere");

        if (isWindow) Do("expect-text TopTip \"Time's up\" 60");
        else Play.Until(() => !ActivityCenterMgr.Instance.IsActivityShow(activity), () => "it does not end", 60);
        Play.Seconds(5).Until(() => IsOnMainScreen, () => $"{UIManager.Instance.CurrentWinId} outlives the event", 1);
        Do("expect-game; expect-wheel-free");
    }

    [Fact]
    public void A_window_that_comes_too_late_for_its_event_does_not_stay()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start wheelEvent 15s");
        Play.Until(() => !ActivityCenterMgr.Instance.IsActivityShow(ActivityName.WheelEvent), () => "it does not end", 60).Seconds(3);
        Play.Open(WinID.UIWheelEventDetails, null);
        Do("expect-text TopTip \"Time's up\"; expect-no UIWheelEventDetails; expect-game; expect-wheel-free");
    }

    [Fact]
    public void A_film_that_outlasts_its_event_still_pays()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start dodivUvozi 25s");
        Do("jump RazurLottery; expect UIRazurLotteryPanel/Film; wait 2");
        Play.Until(() => ActivityCenterMgr.Instance.GetActDataByID(ActivityName.DodivUvozi).LeftSecond < 4, () => "the event goes on");
        Do("click UIRazurLotteryPanel/Film; click AdConsentSheet/Sheet/Allow; expect AdPlayer/Picture; expect-no AdPlayer 60; claim");
        Do("expect-no UIRazurLotteryPanel; expect-owned money; expect-wheel-free; expect-ledger");
    }

    [Fact]
    public void Trading_ends_with_the_event_whose_props_are_traded()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "befriend 2", "activity start pic 40s", "activity start fruit 60s");
        Do("jump Puzzle; expect Row/1; wait 1; click UI_Puzzle/Trade; click UITradeFriendList/0/Swap; expect-window UITradePanel; expect-no UITradePanel 60");
        Do("expect-no UITradeFriendList; jump IndentMission; click UIIndentMission/Trade; expect-window UITradeFriendList; expect-no UITradeFriendList 60; expect-game");
    }

    [Fact]
    public void What_an_event_asks_and_sells_goes_with_it()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start wishTree 40s");
        Do("jump WishTree; expect UIConfirmOptionWithProperty; wait 1; quick-buy wishBall; expect QuickBuyProp/Buy");
        Do("expect-no QuickBuyProp/Buy 60; expect-no UIConfirmOptionWithProperty; expect-owned wishBall; expect-game; expect-wheel-free");
    }

    [Fact]
    public void A_new_island_asks_nothing_about_an_event_that_is_over()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start starBox 20s");
        Do("jump GrowBox; expect-window UIGrowBox; key escape; expect-no UIGrowBox; wait 20");
        EventCenter.Invoke(EventNames.NewIsland);
        Do("wait 2; expect-game");
    }

    [Fact]
    public void A_subscription_that_ends_is_offered_again_in_the_open_window()
    {
        SignIn("island 4 1 1 1 1 1", "vip 30s");
        Play.Open(WinID.UIVipSubscription, ReportTernaryModuleID.MainUI);
        Do("expect UIVipSubscription/Tips; expect-no SubscribeBtn; expect SubscribeBtn 60; expect-no UIVipSubscription/Tips");
    }

    [Fact]
    public void A_payment_under_way_keeps_its_window_until_it_has_come_to_its_end()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start passMedal 40s");
        Do("jump Pass; wait 2; click Action/Button; expect-window UIPassBuyPass; wait 1; click UIPassBuyPass/Buy; expect StoreSheet; wait 45; expect UIPassBuyPass");
        Do("click Sheet/No; expect-no UIPassBuyPass; expect-no UIPass; expect-game; expect-wheel-free");
    }

    [Fact]
    public void Nothing_is_paid_for_an_event_that_has_ended_behind_the_stores_sheet()
    {
        SignIn("island 6 2 2 2 2 2", "unlock all", "guides-seen all", "activity start SingleRecharge 40s");
        Do("jump SingleRecharge; wait 1; click Buttons/Bottom; wait 6; click Buttons/Bottom; expect StoreSheet; wait 45; click Sheet/Yes");
        Do("expect-text TopTip \"Time's up\" 20; expect-no UI_SingleRecharge; expect-server store-keeps 0; expect-counters; expect-wheel-free");
        Assert.Equal(30, Diamonds);
    }
}
