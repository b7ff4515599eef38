using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class PeopleTests : ServerTest
{
    private PlayerCard[] People() => Server.Game.Transact(() => Server.Game.Players.Cards.Where(card => card.IsMadeUp).ToArray());

    [Fact]
    public void A_hundred_different_people_live_on_all_islands_whatever_the_seed()
    {
        PlayerCard[] people = People();
        Assert.Equal(100, people.DistinctBy(card => card.Name).Count());
        Assert.Equal(Enumerable.Range(1, 30), people.Select(card => card.IslandId).Distinct().Order());
        Player[] players = Server.Game.Transact(() => Array.ConvertAll(people, card => Server.Game.Players.Get(card.Uid)));
        Assert.Contains(players, player => player.Island.Buildings.Any(building => building.IsDamaged));
        Assert.All(players, player =>
        {
            Assert.NotEmpty(player.Friends);
            Assert.All(player.Friends.Keys, friend => Assert.Contains(player.Uid, players.Single(other => other.Uid == friend).Friends.Keys));
            Assert.Equal(25 * (player.Island.Id - 1) + player.Island.Buildings.Sum(building => building.Level), player.Stars);
        });

        Start(Options with { Seed = 99 });
        Assert.Equal(people, People());
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(15, true)]
    public void They_live_only_when_asked_to(int pace, bool live)
    {
        Start(Options with { PeoplePace = pace });
        Client.Post("action/get/");
        PlayerCard[] before = People();
        for (int hour = 0; hour < 24; hour++) Control("advance 1h");

        PlayerCard[] after = People();
        Assert.Equal(live, after.Sum(card => card.Stars) > before.Sum(card => card.Stars));
        Assert.Equal(live, after.Sum(card => card.Money) > before.Sum(card => card.Money));
        Assert.Equal(live, after.Sum(card => card.IslandId) > before.Sum(card => card.IslandId));
    }

    [Fact]
    public void The_cash_king_is_somebody_whose_island_can_be_visited()
    {
        var king = Client.LoginReply["zhuanpan"]!["stealTarget"]!;
        Assert.Contains(People(), card => card.Uid == (int)king["uid"]! && card.Money == (long)king["money"]!);
        var visit = Client.Post("userplanet/get/", new Form { ["puid"] = (int)king["uid"]! });
        Assert.Equal(((string)king["name"]!, 5), ((string)visit["name"]!, visit["planet"]!["building"]!.AsArray().Count));
        AssertCode(ZALT_ERR.EUserNotExsit, Client.Post("userplanet/get/", new Form { ["puid"] = 5 }));
    }
}
