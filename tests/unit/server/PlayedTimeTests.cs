using System.Text.Json.Nodes;
using pb;

namespace Tidewarden.UnitTests;

/// <summary>What the computer's clock may do to a saved game.</summary>
public sealed class PlayedTimeTests : ServerTest
{
    [Theory]
    [InlineData(366 * 24 + 5)]
    [InlineData(24)]
    [InlineData(7)]
    public void A_clock_that_was_ahead_breaks_nothing_and_gives_no_day_twice(int hoursAhead)
    {
        StartSaved();
        AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/exchange"));
        DateTime real = Now;

        Now = real.AddHours(hoursAhead);
        Restart();
        AssertDay(isNew: hoursAhead >= 12);
        long money = Amount("money");
        Control("later 2h set money 77");

        Now = real.AddMinutes(5);
        Restart();
        AssertDay(isNew: false);
        Assert.Equal(money, Amount("money"));

        Now = real.AddHours(3);
        Restart();
        Now = Now.AddHours(2);
        Server.CatchUp();
        Assert.Equal(77, Amount("money"));

        // The day that was had early is the next one; the one after it is new.
        Now = real.AddDays(2);
        Restart();
        AssertDay(isNew: true);
    }

    [Fact]
    public void Moving_the_clock_to_and_fro_brings_no_energy()
    {
        Control("set tili 0");
        Now = Now.AddHours(20);
        long had = Energy();
        Assert.True(had > 0);
        for (int turn = 0; turn < 3; turn++)
        {
            Control("set tili 0");
            Now = Now.AddHours(-20);
            Assert.Equal(0, Energy());
            Now = Now.AddMinutes(1);
            Assert.Equal(0, Energy());
        }
    }

    [Fact]
    public void A_saved_game_keeps_the_zone_in_which_it_began()
    {
        Start(Options with { DataFolder = DataFolder, TimeZone = 7 });
        Server.Dispose();
        Start(Options with { DataFolder = DataFolder, TimeZone = -5 });
        Assert.Equal(7, (int)Client.SignInAsGuest()["timezone"]!);
    }

    private long Energy() => (long)Client.Post("zhuanpan/exchange")["data"]!["tili"]!;

    private void StartSaved() => Start(Options with { DataFolder = DataFolder });

    private void Restart()
    {
        Server.CatchUp();
        Server.Dispose();
        StartSaved();
        Client.Address = Server.Address;
    }

    private void AssertDay(bool isNew)
    {
        JsonObject login = Client.SignInAsGuest();
        Assert.Equal(isNew ? 1 : 0, (int)login["dailyFirstIn"]!);
    }
}
