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
        _friends = [.. Ask("befriend 3").Split(' ', ',').Where(word => word != "").Select(int.Parse)];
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

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_friend_who_was_called_to_a_monster_beats_it_overnight(bool isAskedInChat)
    {
        string battle = With(player =>
        {
            player.State<DungeonState>().HadLesson = true;
            return Server.Game.Get<Dungeons>().Begin(player, Server.Game.Clock.Now).Id;
        });
        Control("monster hp 300");
        if (isAskedInChat)
        {
            using var chat = new ScriptedChatter(Client);
            chat.Whisper(_friends[0], "Help me with the monster");
        }
        else
        {
            AssertCode(ZALT_ERR.Init, Client.Post("dungeon/invite", new Form { ["list"] = _friends[0], ["all"] = "" }));
        }

        CloseFor(hours: 10);
        JsonObject detail = Client.Post("dungeon/detail", new Form { ["dungeon_id"] = battle });
        Assert.InRange((int)detail["data"]!.AsArray().Single(fighter => (int)fighter!["uid"]! == _friends[0])!["damage"]!, 300, 600);
        Assert.Equal(BattleOutcome.Won, With(player => Server.Game.Get<Dungeons>().LatestOf(player)!.Outcome));
    }

    [Fact]
    public void Cards_that_mates_would_have_sent_within_minutes_are_there_after_the_night()
    {
        Control("union-join member Gull Watch");
        string room = Ask("union").Split(' ')[0];
        using (var chat = new ScriptedChatter(Client))
        {
            chat.Enter(room);
            foreach (int card in (int[])[102, 103, 104])
            {
                JsonObject reply = Client.Post("family/sendReport", new Form { ["type"] = "guard", ["param"] = card });
                AssertCode(ZALT_ERR.Init, reply);
                chat.Say(room, "Please!", $$$"""{"append":{"ExtraChatType":6,"msgId":{{{reply["msgId"]}}}}}""");
            }
        }

        int promised = Server.Game.Transact(() => Server.Game.Get<DueDeeds>().Waiting<UnionMates.MateGives>().Count);
        Assert.InRange(promised, 1, 3);
        int Cards() => With(player => Server.Game.Get<Albums>().Of(player).Cards.Count);
        int before = Cards();
        CloseFor(hours: 9);
        Client.Post("game/update/");
        Assert.Equal(before + promised, Cards());
    }

    private void CloseFor(int hours)
    {
        Server.Dispose();
        Now = Now.AddHours(hours);
        Client.Address = Start(Saved).Address;
    }
}
