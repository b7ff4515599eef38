using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class WheelResultTests : WheelTest
{
    private const double FewFrames = 0.12;

    [Theory]
    [InlineData("9", 1, 0, 210_000, 39, 1, "WheelGoldGreat")]
    [InlineData("7", 3, 0, 169_000, 37, 1, "WheelGoldLarge")]
    [InlineData("3", 1, 0, 107_500, 39, 1, "WheelGoldMed")]
    [InlineData("tili", 3, 3.9, 100_000, 52, 1, "WheelWinSpins")]
    [InlineData("shield", 1, 1.6, 100_000, 39, 2, "WheelWinShield")]
    [InlineData("shield", 5, 1.6, 100_000, 38, 3, "WheelWinShield")] // three find no room
    public void A_result_is_shown_after_the_landing_and_holds_the_wheel_for_its_time(
        string sector, int bet, double held, long coins, long energy, long shields, string sound)
    {
        Bet(bet);
        Play.Spin(sector);
        SecondsUntil(() => Rotation.Stage == WheelRotate.RotateStage.Slowdown);
        Assert.Equal((100_000, 40 - bet, 1), WheelSteps.Shown());
        Assert.False(GameStateMgr.Instance.ContentEnabled.Value);

        Play.ExpectLanding().ExpectEvent(EventNames.OnWheelRotateFinish, limit: 0);

        Assert.Equal(held, SecondsUntil(() => !TheWheel.IsPlaying), FewFrames);
        Assert.Equal(shields, WheelSteps.Shown().Shields); // the next spin's reply may change them
        Play.ExpectWheelFree(limit: 0).ExpectSound(sound, limit: 0.1).ExpectLedger();
        Assert.Equal((coins, energy, shields), WheelSteps.Shown());
    }

    [Fact]
    public void The_largest_sector_at_a_high_bet_has_the_excellent_show()
    {
        Server("set tili 200");
        Play.Until(() => WheelSteps.Shown().Energy == 200, () => "the energy has not come");
        Bet(10);
        Play.Spin("9").ExpectSound("WheelGoldExcellent").ExpectWheelFree().ExpectLedger();
    }

    [Fact]
    public void A_shield_that_found_its_slot_is_no_surplus_though_energy_recovered_meanwhile()
    {
        bool surplus = false;
        var listeners = new Listeners();
        listeners.On<int>(EventNames.WheelShieldToSpin, _ => surplus = true);
        SpinWith("""{"rewardId":2,"rewardType":"shield","preShield":1,"shield":2,"tili":44}""");
        Play.ExpectLanding().ExpectWheelFree().Seconds(2);

        Assert.Equal((100_000, 44, 2), WheelSteps.Shown());
        Assert.False(surplus);
        listeners.Clear();
    }

    [Theory]
    [InlineData("fire", "fireTarget", 0, "WheelAttack", null)] // refused by its owner, like the next two
    [InlineData("steal", "stealTarget", 0, "WheelSteal", null)]
    [InlineData("seal", "", 0, "WheelSeal", null)]
    [InlineData("unseal", "", 2.667, "WheelUnseal", EventNames.RefreshWheelItemShow)]
    [InlineData("help", "", 0, "WheelHelp", null)]
    [InlineData("unheard-of", "", 0, null, null)]
    public void A_round_goes_to_its_owner_and_gives_everything_back(string type, string target, double held, string? statistic, string? raised)
    {
        string? counted = null;
        var listeners = new Listeners();
        listeners.On<string>(EventNames.ActivityStatistic, name => counted = name);

        SpinWith($$$"""{"rewardId":2,"rewardType":"{{{type}}}","tili":33,"time":500,"{{{target}}}":{}}""");
        Play.ExpectLanding();

        Assert.Equal(held, SecondsUntil(() => !TheWheel.IsPlaying), FewFrames);
        Play.ExpectWheelFree(limit: 0.5);
        if (raised is not null) Play.ExpectEvent(raised, limit: 0);
        Assert.Equal((statistic, 33), (counted, WheelSteps.Shown().Energy));
        Assert.InRange(Wheel.Data.NextEnergyTime, 480, 500);
    }

    [Theory]
    [InlineData("fire", 2.767, "Attack")]
    [InlineData("steal", 8, "Steal")]
    [InlineData("seal", 2.8, "Seal")]
    public void A_round_that_its_owner_takes_holds_the_wheel_for_its_lead_in(string type, double held, string effect)
    {
        if (type == "seal") LeadIn(type);
        else Play.Spin(type).ExpectLanding();
        Play.Expect("Rounds/" + effect, limit: 0.1);

        Assert.Equal(held, SecondsUntil(() => !TheWheel.IsPlaying), FewFrames);
        if (type != "seal") Play.PlayRound().ExpectWheelFree(limit: 0.5);
        Play.ExpectNo("Rounds/" + effect, limit: 0.5);
    }

    [Fact]
    public void Coins_are_counted_as_they_land_and_the_next_spins_not_before_its_own()
    {
        Play.Spin("3").ExpectLanding().Spin("9");

        Assert.Equal(PrizeSwarm.FirstArrivalSeconds, SecondsUntil(() => WheelSteps.Shown().Coins > 100_000), FewFrames);
        Play.ExpectSound("WheelCoinArrive", limit: 0.1).Seconds(1).ExpectNumber("UI_Main/Money", 107_500, limit: 0);
        Play.ExpectLanding().ExpectLedger();
    }

    [Fact]
    public void An_energy_win_shows_its_amount_at_the_bet_in_the_tip_too()
    {
        Bet(3);
        Play.Spin("tili").ExpectLanding().ExpectNumber("Rounds/Amount", 15, limit: 1).ExpectNumber("AddEnergyTips", 15, limit: 4.2);
    }

    [Fact]
    public void A_second_win_of_the_same_size_gets_its_whole_time()
    {
        var win = new Wheel.ResultInfo(WheelItemType.Money, 1, 40);
        TheWheel.wheelEffect.PlayWheelResultEffect(win);
        Play.Seconds(1.5);

        TheWheel.wheelEffect.PlayWheelResultEffect(win);
        Play.Frames(2);

        Assert.Equal(2.5, SecondsUntil(() => NodeSearch.Find("Coins/Great") is null), FewFrames);
    }

    [Fact]
    public void The_jackpots_burst_shows_its_coins_at_the_bet()
    {
        CoroutineProxy.Start(TheWheel.wheelEffect.PlayDestinyMoneyEffect(1500, 3));

        Play.ExpectText("Coins/Destiny", "4,500", limit: 0);
        Assert.Equal(2, SecondsUntil(() => NodeSearch.Find("Coins/Destiny") is null), FewFrames);
    }

    [Theory]
    [InlineData(6, "WheelRewardShark.mp3")]
    [InlineData(1, "WheelReward.mp3")]
    public void A_pets_burst_plays_once_and_clears_itself_away(int pet, string sound)
    {
        var burst = TheWheel.Node.Add<WheelRewardEffect>();
        Routine loading = burst.Run(burst.Initialize());
        SecondsUntil(() => loading.IsDone);

        burst.Play(pet);

        Play.Expect("Wheel/WheelReward", limit: 0).ExpectSound(sound, limit: 0.1);
        Assert.Equal(10, SecondsUntil(() => NodeSearch.Find("Wheel/WheelReward") is null), FewFrames);
    }

    [Theory]
    [InlineData(100, 100, 0.985, 0.7)]
    [InlineData(130, 100, 0.985, 0.7)]
    [InlineData(50, 100, 0.5, 1)]
    [InlineData(25, 100, 0.25, 0.85)]
    [InlineData(0, 100, 0, 0.7)]
    [InlineData(5, 0, 0, 0.7)]
    public void The_gauge_follows_the_energy(int energy, int most, double level, double widthRate)
    {
        Wheel.Data.MaxEnergyNormal = most;
        Global.userData.Energy.Value = energy;
        Play.Seconds(1.1);

        WaterImage water = TheWheel.Node.GetBelow<WaterImage>()!;
        Assert.Equal(level, water.Fill, 0.001);
        Assert.Equal(-0.57 + 1.07 * level, water.Material.GetVector("_Move", default).Y, 0.001);
        Assert.Equal(1 / widthRate, water.Material.GetFloat("_Width", 0), 0.001);
    }
}
