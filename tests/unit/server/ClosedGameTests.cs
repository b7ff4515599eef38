using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>What a player has set going just before closing the game is done in its own time, and found at the next start.</summary>
public sealed class ClosedGameTests : ServerTest
{
    private readonly int[] _friends;

    /// <summary>It is the last evening of a week with the picture puzzle and the invitation bingo.</summary>
    public ClosedGameTests()
    {
        Now = new DateTime(2026, 3, 22, 23, 0, 0, DateTimeKind.Utc);
        Start(Saved);
        Control("island 5 3 3 3 3 3", "unlock all");
        _friends = [.. Server.Control.Run($"as {Client.Uid} befriend 3").Split(' ', ',').Where(word => word != "").Select(int.Parse)];
    }

    private ServerOptions Saved => Options with { Calendar = true, DataFolder = DataFolder };

    [Fact]
    public void A_friend_who_joins_on_an_events_last_evening_brings_a_prize()
    {
        With(player =>
        {
            var circles = Server.Game.Get<SocialCircles>();
            return circles.Keep(player, SentKind.Invitation, "", [circles.AcquaintancesOf(player).First().Id]);
        });
        CloseFor(hours: 9);
        Assert.NotNull(Client.SignInAsGuest()["system_reward"]);
    }

    [Fact]
    public void A_swap_is_settled_with_the_pieces_of_its_own_week()
    {
        Control("stock piece 4 1 1 1 1 1 1 1 0");
        foreach (int friend in _friends)
            AssertCode(ZALT_ERR.Init, Client.Post("pic/change/", new Form { ["fuid"] = friend, ["id"] = 1, ["expId"] = 9 }));

        CloseFor(hours: 16 * 24); // until the next such week
        JsonObject login = Client.SignInAsGuest();
        PropStock stock = With(player => Server.Game.Get<Puzzles>().StockOf(player));
        Assert.All(stock.Owned.Concat(stock.HeldBack), count => Assert.Equal(0, count));
        for (int spin = 0; spin < 100; spin++)
        {
            Control("set tili 9000");
            AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/play/", new Form { ["multiple"] = 20 }));
        }

        IEnumerable<JsonNode?> energy = login["system_reward"]!["reward"]!.AsArray().Where(prize => (string)prize!["type"]! == "tili");
        Assert.Equal(35 + 20, energy.Sum(prize => (int)prize!["num"]!)); // for the picture, and for an absence
    }

    private T With<T>(Func<Player, T> work) => Server.Control.With(work, Client.Uid);

    private void CloseFor(int hours)
    {
        Server.Dispose();
        Now = Now.AddHours(hours);
        Client.Address = Start(Saved).Address;
    }
}
