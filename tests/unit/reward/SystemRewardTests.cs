using System.Net.WebSockets;
using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;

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

    /// <summary>A line that has just gone may only be broken, and then a push still comes through.</summary>
    [Theory]
    [InlineData(20, false)]
    [InlineData(600, true)]
    public async Task What_is_given_unasked_while_the_game_is_closed_waits_as_a_gift(int seconds, bool waits)
    {
        using (ClientWebSocket line = await Client.OpenPushSocket()) await ScriptedClient.NextPush(line);
        while (Server.Game.Transact(() => Server.Game.Get<Pushes>().IsOnline(Client.Uid)))
            await Task.Delay(5, TestContext.Current.CancellationToken);
        Now += TimeSpan.FromSeconds(seconds);
        Control("set diamond 0", "push-reward diamond 7");
        Assert.Equal((waits ? 0 : 7, waits), (Amount("diamond"), Client.SignInAsGuest().ContainsKey("system_reward")));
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
