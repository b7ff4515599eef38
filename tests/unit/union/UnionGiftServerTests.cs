using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>What members buy with their contribution, and what they give each other.</summary>
public sealed class UnionGiftServerTests : ServerTest
{
    /// <summary>The server's name of each kind, one that is asked for, and how its gift is sent.</summary>
    private static readonly Dictionary<string, (int Id, Func<int, int, Form> Gift, string Path)> Kinds = new()
    {
        ["piece"] = (3, (uid, id) => new Form { ["puid"] = uid, ["id"] = id, ["num"] = 1 }, "pic/send/"),
        ["baby"] = (2, (uid, id) => new Form { ["target"] = uid, ["picId"] = id }, "slingshot/send/"),
        ["fruit"] = (4, (uid, id) => new Form { ["modName"] = "fruit", ["param"] = id, ["num"] = 1, ["fuid"] = uid }, "tradeSystem/send"),
        ["guard"] = (102, (uid, id) => new Form { ["fuid"] = uid, ["cardId"] = id }, "guardCard/send"),
    };

    [Fact]
    public void The_store_sells_only_what_level_limit_and_medals_allow_and_starts_anew_each_week()
    {
        AssertCode(ZALT_ERR.EFamilyIdNotMatch, Client.Post("family/mall"));
        Control("union-join member Gull Watch", "union-contribute 250");
        string before = State();
        foreach ((int good, int count, ZALT_ERR code) in ((int, int, ZALT_ERR)[])
        [
            (2, 0, ZALT_ERR.EFamilyParams), (2, -1, ZALT_ERR.EFamilyParams), (2, 6, ZALT_ERR.EFamilyGoodExchangeLimited),
            (12, 1, ZALT_ERR.EFamilyLevelNotEnough),
            (3, 3, ZALT_ERR.EFamilyContributionNotEnough), (99, 1, ZALT_ERR.EFamilyGoodNotExist), (102, 1, ZALT_ERR.EFamilyGoodNotExist),
        ])
        {
            AssertCode(code, Buy(good, count));
            Assert.Equal(before, State());
        }

        Form form = Client.Complete(new Form { ["goodID"] = 2, ["num"] = 3 });
        JsonObject reply = ScriptedClient.Read(Client.Send("family/exchange", form));
        Assert.Equal(((3, 100), 30), (((int)reply["exchanged"]!, (int)reply["contribution"]!), (int)reply["data"]!["reward"]![0]!["num"]!));
        string bought = State();
        ScriptedClient.Read(Client.Send("family/exchange", form)); // the first answer was lost
        Assert.Equal(bought, State());

        AssertCode(ZALT_ERR.EFamilyGoodExchangeLimited, Buy(2, 3));
        AssertCode(ZALT_ERR.Init, Buy(2, 2));
        Now += TimeSpan.FromDays(7);
        Control("union-contribute 50");
        AssertCode(ZALT_ERR.Init, Buy(2, 1));

        Control("union-contribute 50", "set tili 9995");
        before = State();
        AssertCode(ZALT_ERR.EOutLimit, Buy(2, 1));
        Assert.Equal(before, State());
    }

    [Theory]
    [InlineData("piece")]
    [InlineData("baby")]
    [InlineData("fruit")]
    [InlineData("guard")]
    public void A_gift_needs_an_open_ask_of_a_mate_for_this_very_thing_and_is_paid_once(string kind)
    {
        ScriptedClient asker = Member("ann");
        ScriptedClient giver = Member("bob");
        ScriptedClient late = Member("cleo");
        ScriptedClient stranger = Member("dora", "Night Tide");
        int id = Kinds[kind].Id, other = kind == "guard" ? 103 : 1;
        int ask = Ask(asker, kind, id), othersAsk = Ask(late, kind, id);
        string before = State(asker, giver, late, stranger);
        Refused(ZALT_ERR.EFamilySendMsgNotFound, giver, asker, id, 999);
        Refused(ZALT_ERR.EFamilySendMsgNotFound, giver, asker, other, ask);
        Refused(ZALT_ERR.EFamilySendMsgNotFound, giver, asker, id, othersAsk);
        Refused(ZALT_ERR.EFamilySendMsgNotFound, stranger, asker, id, ask);

        Form form = giver.Complete(Gift(asker, id, ask));
        Assert.Equal(0, Code(giver.Send(Kinds[kind].Path, form)));
        string given = State(asker, giver, late, stranger);
        Assert.NotEqual(before, given);
        giver.Send(Kinds[kind].Path, form); // the first answer was lost
        Assert.Equal(given, State(asker, giver, late, stranger));
        if (kind == "guard") Server.Control.Run($"as {late.Uid} card 102 3");
        before = State(asker, giver, late, stranger);
        Refused(ZALT_ERR.EFamilySendReceived, late, asker, id, ask);
        Assert.Equal((kind == "guard" ? 5 : 10, 0), (Medals(giver), Medals(asker)));

        // It is told once.
        Assert.Equal((giver.Uid, id), Receipts(asker).Select(one => ((int)one.SendUID, one.ID)).Single());
        Assert.Empty(Receipts(asker));

        // Nobody has answered Cleo's ask, which lapses within these eight hours.
        Now += TimeSpan.FromHours(8);
        before = State(asker, giver, late, stranger);
        Refused(ZALT_ERR.EFamilySendExpired, giver, late, id, othersAsk);

        Form Gift(ScriptedClient to, int what, int message)
        {
            Form gift = Kinds[kind].Gift(to.Uid, what);
            gift.Add("src", "family");
            gift.Add("fysendMsgID", message);
            return gift;
        }

        void Refused(ZALT_ERR code, ScriptedClient from, ScriptedClient to, int what, int message)
        {
            Assert.Equal((int)code, Code(from.Send(Kinds[kind].Path, from.Complete(Gift(to, what, message)))));
            Assert.Equal(before, State(asker, giver, late, stranger));
        }

        int Code(byte[] answer) => kind == "guard" ? Messages.Parse<GuardCardSendRsp>(answer).Ret : (int)ScriptedClient.Read(answer)["ret"]!;
    }

    [Fact]
    public void Three_asks_of_a_kind_a_day_and_only_for_what_could_come()
    {
        ScriptedClient ann = Member("ann");
        foreach ((string type, int id) in ((string, int)[])[("piece", 0), ("piece", 10), ("money", 1), ("guard", 101), ("guard", 9999), ("", 1)])
            AssertCode(ZALT_ERR.EFamilyParams, ann.Post("family/sendReport", new Form { ["type"] = type, ["param"] = id }));
        for (int i = 1; i <= 3; i++) Ask(ann, "piece", i);
        AssertCode(ZALT_ERR.EFamilyGoodExchangeLimited, ann.Post("family/sendReport", new Form { ["type"] = "piece", ["param"] = 4 }));
        Ask(ann, "guard", 102);
        Assert.Equal([("piece", 3u, 3u), ("baby", 3u, 0u), ("fruit", 3u, 0u), ("guard", 3u, 1u)],
            Page(ann).SendInfoList.Select(one => (one.Mode, one.Max, one.Send)));
        Now += TimeSpan.FromDays(1);
        Ask(ann, "piece", 4);
    }

    [Fact]
    public void Nobody_asks_for_a_piece_of_which_they_can_hold_no_more()
    {
        ScriptedClient ann = Member("ann");
        string Wish() => Server.Control.Run($"as {ann.Uid} union-ask piece 3");
        Assert.NotEqual("", Wish());
        Server.Game.Transact(() =>
        {
            Union union = Server.Game.Get<Unions>().Of(Server.Game.Players.Get(ann.Uid))!;
            foreach (UnionMember member in union.Members)
                Server.Game.Get<Puzzles>().StockOf(Server.Game.Players.Get(member.Uid)).Owned[2] = 5;
        });
        Assert.Equal("", Wish());
        AssertCode(ZALT_ERR.EPicSendToUidOverMaxSet, ann.Post("family/sendReport", new Form { ["type"] = "piece", ["param"] = 3 }));
    }

    [Fact]
    public void The_line_of_an_ask_says_what_the_server_knows_and_most_are_answered_within_minutes()
    {
        Member("ann");
        using var chatter = new ScriptedChatter(Client);
        string room = Ask("union").Split(' ')[0];
        chatter.Enter(room);
        int answered = 0;
        for (int day = 0; day < 12; day++)
        {
            int ask = Ask(Client, "piece", 5);
            string lie = $$$"""{"append":{"ExtraChatType":6,"msgId":{{{ask}}},"expire":0,"propertyName":"diamond","num":9999,"subKey":1}}""";
            SendMsgRsp sent = chatter.Say(room, "Please!", lie);
            JsonNode card = JsonNode.Parse(sent.Msgs[0].Ext.ToStringUtf8())!["append"]!;
            Assert.Equal("piece", (string)card["propertyName"]!);
            Assert.Equal(1, (int)card["num"]!);
            Assert.Equal(5, (int)card["subKey"]!);
            Assert.Empty(chatter.Say(room, "Please!", lie).Msgs);
            Control("stock piece 1 1 1 1 0");
            Now += TimeSpan.FromMinutes(4);
            answered += Receipts(Client).Count;
            Now += TimeSpan.FromDays(1);
            chatter.Beat();
        }

        Assert.InRange(answered, 6, 12);
    }

    [Fact]
    public async Task A_real_mate_who_is_online_can_give_before_the_made_up_ones()
    {
        Member("ann");
        using var push = await Member("bob").OpenPushSocket();
        await ScriptedClient.NextPush(push); // the server knows of it
        using var chatter = new ScriptedChatter(Client);
        string room = Ask("union").Split(' ')[0];
        chatter.Enter(room);
        foreach (int piece in (int[])[5, 6, 7])
            chatter.Say(room, "Please!", $$$"""{"append":{"ExtraChatType":6,"msgId":{{{Ask(Client, "piece", piece)}}}}}""");
        Now += TimeSpan.FromMinutes(3);
        Assert.Empty(Receipts(Client));
        Now += TimeSpan.FromMinutes(4);
        Assert.NotEmpty(Receipts(Client));
    }

    [Fact]
    public async Task An_ask_is_answered_although_the_computer_slept_for_a_day_with_the_game_open()
    {
        Member("ann");
        Control("people-pace 1");
        using var push = await Client.OpenPushSocket();
        await ScriptedClient.NextPush(push); // the server knows of it
        using var chatter = new ScriptedChatter(Client);
        string room = Ask("union").Split(' ')[0];
        chatter.Enter(room); // soon a mate asks for something, too
        foreach (int piece in (int[])[5, 6, 7])
            chatter.Say(room, "Please!", $$$"""{"append":{"ExtraChatType":6,"msgId":{{{Ask(Client, "piece", piece)}}}}}""");
        int promised = Server.Game.Transact(() => Server.Game.Get<DueDeeds>().Waiting<UnionMates.MateGives>().Count);
        Assert.InRange(promised, 1, 3);
        Now += TimeSpan.FromHours(20);
        Assert.Equal(promised, Receipts(Client).Count);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_mate_gives_thanks_once_to_the_player_or_within_half_an_hour_to_another_mate(bool isGiven)
    {
        ScriptedClient ann = Member("ann");
        string room = Server.Control.Run($"as {ann.Uid} union").Split(' ')[0];
        Now += TimeSpan.FromMinutes(1);
        int earlier = Lines().Length; // ann has been welcomed
        int ask = int.Parse(Server.Control.Run($"as {ann.Uid} union-ask piece 1"));
        int asker = Server.Game.Transact(() => Server.Game.Get<UnionAsks>().OpenIn(Server.Game.Get<Unions>().Find(int.Parse(room))!).Single().Uid);
        Form gift = Kinds["piece"].Gift(asker, 1);
        gift.Add("src", "family");
        gift.Add("fysendMsgID", ask);
        if (isGiven) AssertCode(ZALT_ERR.Init, ann.Post("pic/send/", gift));

        Now += TimeSpan.FromMinutes(30);
        if (!isGiven) AssertCode(ZALT_ERR.EFamilySendExpired, ann.Post("pic/send/", gift));
        ChatLine thanks = Assert.Single(Lines()[(earlier + 1)..]);
        string name = Server.Game.Transact(() => Server.Game.Players.Get(ann.Uid).Name);
        Assert.Equal((asker, isGiven), (thanks.From, thanks.Text.Contains(name)));

        ChatLine[] Lines()
        {
            Server.CatchUp();
            return Server.Game.Transact(() => Server.Game.Get<Chat>().LinesOf(room).ToArray());
        }
    }

    [Fact]
    public void Only_the_chief_binds_a_chat_group_and_the_first_one_pays()
    {
        Control("union-join member Gull Watch");
        JsonObject Bind(string type, string number) => Client.Post("family/bindGroup", new Form { ["bindType"] = type, ["groupNum"] = number });
        AssertCode(ZALT_ERR.EFamilyBindGroupNotPatriarch, Bind("bind", "g1"));
        Control("union-appoint chief");
        long gems = Amount("diamond");
        AssertCode(ZALT_ERR.EFamilyParams, Bind("bind", ""));
        AssertCode(ZALT_ERR.Init, Bind("bind", "g1"));
        AssertCode(ZALT_ERR.EFamilyStartToBindHadGroupNum, Bind("bind", "g2"));
        AssertCode(ZALT_ERR.EFamilyBindNotInGroup, Bind("unBind", "g2"));
        AssertCode(ZALT_ERR.Init, Bind("unBind", "g1"));
        AssertCode(ZALT_ERR.Init, Bind("bind", "g2"));
        Assert.Equal(gems + 50, Amount("diamond"));
    }

    private static FamilySecondInfoRsp Page(ScriptedClient client) =>
        client.Post<FamilySecondInfoRsp>("family/secondInfo");

    private static List<FamilySendInfoItemRsp> Receipts(ScriptedClient client) => [.. Page(client).SendInfoList.SelectMany(kind => kind.InfoList)];

    private static int Ask(ScriptedClient client, string kind, int id)
    {
        JsonObject reply = client.Post("family/sendReport", new Form { ["type"] = kind, ["param"] = id });
        AssertCode(ZALT_ERR.Init, reply);
        return (int)reply["msgId"]!;
    }

    private JsonObject Buy(int good, int count) => Client.Post("family/exchange", new Form { ["goodID"] = good, ["num"] = count });

    /// <summary>A member with two of everything but the card 102, for whom all events are on.</summary>
    private ScriptedClient Member(string device, string union = "Gull Watch")
    {
        ScriptedClient client = device == "ann" ? Client : SignedIn(device);
        if (device == "ann")
            Control("activity start pic 20d", "activity start fruit 20d", "activity start slingshot 20d");
        foreach (string line in (string[])
            ["island 5 3 3 3 3 3", "unlock all", "stock piece 2 2 2 2", "stock baby 2 2 2 2", "stock fruit 2 2 2 2", "card 101 3", "card 103 3",
                $"union-join member {union}"])
            Server.Control.Run($"as {client.Uid} {line}");
        if (device is not ("ann" or "cleo")) Server.Control.Run($"as {client.Uid} card 102 3");
        return client;
    }

    private long Medals(ScriptedClient client) => long.Parse(Server.Control.Run($"as {client.Uid} get contribution"));

    private string State(params ScriptedClient[] clients)
    {
        string[] lines = ["get contribution", "get tili", "get money", "cards"];
        if (clients.Length > 0) lines = [.. lines, "stock piece", "stock baby", "stock fruit"];
        return string.Join('\n', clients.DefaultIfEmpty(Client).Select(client =>
            string.Join(' ', lines.Select(line => Server.Control.Run($"as {client.Uid} {line}")))));
    }
}
