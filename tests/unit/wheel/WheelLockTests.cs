using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Every way out of a spin gives the screen back, and leaves the energy right.</summary>
public sealed class WheelLockTests : WheelTest
{
    [Theory]
    [InlineData("refuse 1 100018")]
    [InlineData("drop 2")]
    [InlineData("delay 2 60s")]
    public void A_failed_spin_gives_its_bet_back(string fault)
    {
        Bet(5);
        Server($"{fault} {SpinPath}");
        Play.AllowError("[HttpOperation]").Spin();
        Assert.Equal(35, WheelSteps.Shown().Energy);

        Play.ExpectNumber("AddEnergyTips", 5, limit: 40).ExpectWheelFree().ExpectLedger(limit: 0);

        Assert.DoesNotContain(EventNames.OnWheelRotateFinish, Play.Events);
        Assert.False(TheWheel.HasPlayed());
        SpinsAgain();
    }

    [Fact]
    public void A_reply_that_was_lost_once_is_paid_once()
    {
        Server($"lose 1 {SpinPath}");
        Play.AllowError("Retry").Spin("3").ExpectWheelFree().ExpectLedger();

        Assert.Equal((107_500, 39, 1), WheelSteps.Shown());
    }

    [Theory]
    [InlineData(2)]
    [InlineData(0)]
    public void A_refusal_that_names_the_energy_sets_it_and_shows_no_gain(int energy)
    {
        Bet(5);
        Server($"set tili {energy}");
        Play.Seconds(1);
        Global.userData.Energy.Value = 40;

        Play.Spin().Until(() => Global.userData.Energy.Value != 35, () => "the energy stays as it was charged").Frames(5);

        Play.ExpectNo("AddEnergyTips", limit: 0).ExpectWheelFree();
        Assert.Equal(energy, WheelSteps.Shown().Energy);
    }

    [Fact]
    public void A_bet_that_is_not_open_falls_back_and_is_returned_whole()
    {
        Bet(5);
        Server($"refuse 1 130009 {SpinPath}");

        Play.Spin().ExpectText("TopTip", "5").ExpectWheelFree().ExpectLedger(limit: 0);

        Assert.Equal(1, BetData.Multiple);
    }

    [Fact]
    public void Every_second_failure_blames_the_network()
    {
        Server($"refuse 2 100018 {SpinPath}");

        Play.Spin().Seconds(1).ExpectNo("TopTip", limit: 0);
        Play.Spin().Expect("TopTip", limit: 1);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(11)]
    public void A_sector_that_the_wheel_does_not_have_pays_nothing(int sector)
    {
        Play.AllowError($"Error rewardIndex:{sector}");
        SpinWith($$"""{"rewardId":{{sector}},"rewardType":"money","money":7}""");
        Play.ExpectWheelFree();

        Assert.Equal(100_000, Global.userData.Money.Value);
        Assert.DoesNotContain(EventNames.OnWheelRotateFinish, Play.Events);
    }

    [Theory]
    [InlineData("9", 0.3)]
    [InlineData("tili", 5)]
    [InlineData("shield", 3)]
    public void A_window_that_opens_in_between_does_not_hold_the_spin_up(string sector, double after)
    {
        Play.Spin(sector).Seconds(after).Open(WinID.UIMenu);
        SecondsUntil(() => !TheWheel.IsPlaying);

        Play.Close(WinID.UIMenu).ExpectWheelFree(limit: 1).ExpectLedger();
        SpinsAgain();
    }

    [Theory]
    [InlineData("money", false)]
    [InlineData("tili", true)]
    [InlineData("shield", true)]
    [InlineData("seal", true)] // has hidden the display
    public void A_logout_leaves_nothing_to_the_next_login(string type, bool landed)
    {
        if (type == WheelItemType.Seal) LeadIn(type);
        else SpinWith($$"""{"rewardId":1,"rewardType":"{{type}}"}""");
        if (landed) Play.ExpectLanding().Seconds(0.5);
        Assert.True(TheWheel.IsPlaying);

        Play.LogOut().SignIn().ExpectWheelFree(limit: 2).Seconds(5).ExpectLedger(limit: 0);

        SpinsAgain();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_routine_that_throws_lets_the_wheel_go(bool afterTheReply)
    {
        WheelItem[] items = Wheel.Data.items;
        Play.AllowError("Null").AllowError(EventNames.WheelPlayBetRewardEffect);
        SpinWith("""{"rewardId":2,"rewardType":"money","money":100000,"tili":39}""");
        if (afterTheReply) SecondsUntil(() => Rotation.Stage == WheelRotate.RotateStage.Slowdown);

        Wheel.Data.items = null!;
        Play.ExpectWheelFree();
        Wheel.Data.items = items;

        Assert.DoesNotContain(Speaker.Played, sound => sound.Contains("WheelGold", StringComparison.OrdinalIgnoreCase));
        SpinsAgain();
    }

    [Fact]
    public void A_wheel_that_is_switched_off_lets_go()
    {
        LeadIn(WheelItemType.Seal);
        Play.Seconds(1);
        Assert.False(GameStateMgr.Instance.UIMainVisible.Value);

        TheWheel.Node.SetActive(false);
        Play.ExpectWheelFree(limit: 1);

        TheWheel.Node.SetActive(true);
        SpinsAgain();
    }

    private void SpinsAgain()
    {
        Play.Events.Clear();
        Server("next-spin 3");
        Play.Click("WheelButton").ExpectEvent(EventNames.OnWheelRotateFinish).ExpectWheelFree().ExpectLedger();
    }
}
