using System.Text.Json.Nodes;
using pb;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>What waits for a player who comes back.</summary>
public sealed class ReturnTests : ServerTest
{
    [Theory]
    [InlineData(59, 1, 1, 0, 0)]
    [InlineData(60, 1, 0, 0, 0)]
    [InlineData(12, 5, 3, 1, 0)]
    [InlineData(0, 1, 4, 0, 1)]
    public void A_busy_day_and_a_long_absence_are_each_rewarded_once(int spins, int bet, int daysAway, int diligent, int backProtect)
    {
        Control("set tili 500", "unlock all");
        for (int spin = 0; spin < spins; spin++)
            AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/play/", new Form { ["multiple"] = bet }));
        Now = Now.AddDays(daysAway);
        Client.SignInAsGuest();
        JsonObject login = Client.SignInAsGuest();
        Assert.Equal((diligent, backProtect), ((int)login["diligent"]!, (int)login["backProtect"]!));

        long before = Amount("money");
        foreach ((string path, int due) in new[] { ("diligent/reward", diligent), ("backUser/protectReward", backProtect) })
        {
            Assert.Equal(due == 1, (int)Client.Post(path)["ret"]! == 0);
            Assert.NotEqual(0, (int)Client.Post(path)["ret"]!); // a second time
        }

        Assert.Equal(diligent * 1_200_000 + backProtect * 500_000, Amount("money") - before);
    }

    [Fact]
    public void A_friends_answer_to_the_evenings_last_line_is_not_dated_with_the_morning()
    {
        int friend = int.Parse(Ask("befriend 1"));
        Server.Game.Transact(() => Server.Game.Players.Get(friend).AwayUntil = 0);
        long asked = Server.Game.Clock.Now;
        using (var evening = new ScriptedChatter(Client)) evening.Whisper(friend, "Hi there");

        Now += TimeSpan.FromHours(10);
        Client.SignInAsGuest();
        using var morning = new ScriptedChatter(Client);
        morning.Beat();
        Assert.InRange(morning.Heard.Single(line => line.SrcUID == $"{friend}").SendTime - asked, 1, 300);
    }

    [Fact]
    public void Each_busy_day_of_a_game_that_stays_open_is_rewarded()
    {
        for (int day = 0; day < 3; day++)
        {
            Control("set tili 500");
            for (int spin = 0; spin < 60; spin++) AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/play/"));
            Now = Now.AddDays(1);
        }

        Client.SignInAsGuest();
        long before = Amount("money");
        AssertCode(ZALT_ERR.Init, Client.Post("diligent/reward"));
        Assert.Equal(3_600_000, Amount("money") - before);
    }
}
