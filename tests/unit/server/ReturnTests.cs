using System.Text.Json.Nodes;
using pb;

namespace Tidewarden.UnitTests;

/// <summary>What waits for a player who comes back.</summary>
public sealed class ReturnTests : ServerTest
{
    [Theory]
    [InlineData(59, 1, 0, 0)]
    [InlineData(60, 0, 0, 0)]
    [InlineData(60, 6, 1, 0)]
    [InlineData(0, 7, 0, 1)]
    public void A_busy_day_and_a_long_absence_are_each_rewarded_once(int spins, int daysAway, int diligent, int backProtect)
    {
        Control("set tili 500");
        for (int spin = 0; spin < spins; spin++) AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/play/"));
        Now = Now.AddDays(daysAway);
        Client.SignInAsGuest();
        JsonObject login = Client.SignInAsGuest();
        Assert.Equal((diligent, backProtect), ((int)login["diligent"]!, (int)login["backProtect"]!));

        long before = Amount("money");
        foreach ((string path, int due) in new[] { ("diligent/reward", diligent), ("backUser/protectReward", backProtect) })
            Assert.Equal([due == 1, false], [(int)Client.Post(path)["ret"]! == 0, (int)Client.Post(path)["ret"]! == 0]);
        Assert.Equal(diligent * 100_000 + backProtect * 500_000, Amount("money") - before);
    }

    [Theory]
    [InlineData("seal", "sealTarget")]
    public void A_round_that_nothing_can_end_is_offered_to_one_login(string kind, string key)
    {
        Assert.False(Client.LoginReply.ContainsKey(key));
        Control($"round {kind} 3");
        JsonObject first = Client.SignInAsGuest();
        Assert.Equal((kind, 3), ((string)first["status"]!, (int)first["multiple"]!));

        JsonObject second = Client.SignInAsGuest();
        Assert.Equal(("", false), ((string)second["status"]!, second.ContainsKey(key)));

        Control($"round {kind} 3");
        Assert.Equal(first[key]!.ToJsonString(), Client.SignInAsGuest()[key]!.ToJsonString()); // signing in again draws no better target
    }
}
