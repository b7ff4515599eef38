using System.Text.Json.Nodes;
using pb;

namespace Tidewarden.UnitTests;

public sealed class SystemRewardTests : ServerTest
{
    [Theory]
    [InlineData(71, false)]
    [InlineData(72, true)]
    public void Three_days_away_bring_a_gift(int hours, bool offered)
    {
        ScriptedClient client = Client;
        Now += TimeSpan.FromHours(hours);
        Assert.Equal(offered, client.SignInAsGuest().ContainsKey("system_reward"));
    }

    [Fact]
    public void What_waits_is_joined_by_the_gift_for_an_absence_and_all_is_given_once_with_its_totals()
    {
        Control("system-reward money 500 diamond 2");
        Client.SignInAsGuest();
        Now += TimeSpan.FromDays(4);
        JsonNode offer = Client.SignInAsGuest()["system_reward"]!["reward"]!;
        Assert.Equal(["money", "diamond", "tili"], offer.AsArray().Select(entry => (string?)entry!["type"]));

        JsonNode data = Client.Post("reward/action/")["data"]!;
        Assert.True(JsonNode.DeepEquals(offer, data["reward"]));
        Assert.Equal((250_500, 42), ((long)data["money"]!, (long)data["diamond"]!));

        Now += TimeSpan.FromSeconds(5);
        AssertCode(ZALT_ERR.EHasReward, Client.Post("reward/action/"));
        Assert.Equal(250_500, Amount("money"));
        Assert.False(Client.SignInAsGuest().ContainsKey("system_reward"));
    }
}
