using pb;

namespace Tidewarden.UnitTests;

public sealed class WheelRulesTests
{
    [Theory]
    [InlineData(0.1f, true, false, "slowDownRb")]
    [InlineData(0.1f, true, true, "slowDownSlide")]
    [InlineData(0.15f, true, false, "slowDownSlide")]
    [InlineData(0.3f, true, false, "slowDown")]
    [InlineData(0.03f, false, false, "slowDownRb")]
    [InlineData(0.03f, false, true, "slowDownSlide")]
    [InlineData(0.05f, false, false, "slowDownSlide")]
    [InlineData(0.07f, false, false, "slowDown")]
    public void The_slow_down_is_chosen_by_chance_result_and_auto_play(float roll, bool special, bool autoPlay, string curve) =>
        Assert.Equal(curve, SlowdownType.Choose(roll, special, autoPlay).GetSlowdownCurveName());

    [Theory]
    [InlineData("money", 0, "11-15 41-45")]
    [InlineData("fire", 3, "4-8 34-38")]
    [InlineData("fire", 29, "11-15 41-45")] // still resting
    [InlineData("fire", 30, "11-15 31-35")]
    [InlineData("steal", 3, "11-15 41-45")] // its flag is not set
    public void Super_fast_spins_come_in_runs_with_a_rest_between(string result, int onSpin, string runs)
    {
        WheelSuperFast counters = InAutoPlay(new ZhuanPanFastLevelConfig { Num = 5 });

        int[] fast = [.. Enumerable.Range(1, 50).Where(spin => Spin(counters, spin == onSpin ? result : "money", energy: 500, bet: 1))];

        Assert.Equal(runs, string.Join(' ', fast.Chunk(5).Select(run => $"{run[0]}-{run[^1]}")));
    }

    [Theory]
    [InlineData(19, 1, 0)]
    [InlineData(20, 1, 2)]
    [InlineData(149, 3, 2)]
    [InlineData(150, 3, 7)]
    [InlineData(9000, 0, 7)]
    public void A_run_is_as_long_as_the_spins_that_are_left_allow(int energy, int bet, int length)
    {
        WheelSuperFast counters = InAutoPlay(new() { Min = 20, Max = 50, Num = 2 }, new() { Min = 50, Num = 7 });

        Spin(counters, "fire", energy, bet);

        Assert.Equal(length, Enumerable.Range(0, 9).Count(_ => Spin(counters, "money", energy, bet)));
    }

    [Fact]
    public void A_run_ends_with_auto_play()
    {
        WheelSuperFast counters = InAutoPlay(new ZhuanPanFastLevelConfig { Num = 5 });
        Spin(counters, "fire", 500, 1);
        Assert.True(Spin(counters, "money", 500, 1));

        counters.SetAutoPlay(false);

        Assert.False(Spin(counters, "fire", 500, 1) || Spin(counters, "money", 500, 1));
    }

    [Theory]
    [InlineData(20, 2_000_000, true)]
    [InlineData(20, 1_999_999, false)]
    [InlineData(21, 2_000_000, false)]
    [InlineData(50, 5_000_000, true)]
    [InlineData(51, 9_000_000, false)]
    public void A_cash_king_is_super_by_the_entry_of_the_island(int island, long money, bool super) =>
        Assert.Equal(super, WheelCanvas.IsSuper("60|20,2000000|60,1,1|50,5000000", island, money));

    private static WheelSuperFast InAutoPlay(params ZhuanPanFastLevelConfig[] levels)
    {
        var counters = new WheelSuperFast { Config = new ZhuanPanFastConfig { Fire = 1, AutoNum = 10, RestNum = 20, Level = { levels } } };
        counters.SetAutoPlay(true);
        return counters;
    }

    private static bool Spin(WheelSuperFast counters, string result, int energy, int bet)
    {
        counters.OnSpinStart();
        counters.OnWheelResult(result, energy, bet);
        return counters.IsSuperFast;
    }
}
