using System.Text.Json.Nodes;
using pb;

namespace Tidewarden.UnitTests;

/// <summary>The wish tree on the server.</summary>
public sealed class WishTreeServerTests : ServerTest
{
    [Fact]
    public void A_great_box_belongs_to_the_one_whose_wish_reaches_it()
    {
        Begin();
        Control("set wishBall 20", "all-wishes 145");
        Assert.Equal([11], Winners());
        JsonNode reply = Wish(2)["data"]!;
        Assert.Equal(155, (int)reply["public"]!["wishCount"]!);
        Assert.Equal(10, (int)reply["private"]!["wishCount"]!);
        Assert.Equal(11, (int)reply["private"]!["ballCount"]!);
        Assert.Equal([12], Ids(reply["private"]!["publicBox"]!));
        Assert.Equal([11, 12], Winners());
        AssertCode(ZALT_ERR.EConditionNotMet, Open(2, 11));
        AssertCode(ZALT_ERR.Init, Open(2, 12));
        AssertCode(ZALT_ERR.EConditionNotMet, Open(2, 12));
    }

    [Fact]
    public void A_wish_that_is_refused_costs_nothing()
    {
        AssertCode(ZALT_ERR.EActionOffOnline, Wish(1));
        Begin();
        Control("set wishBall 8");
        AssertCode(ZALT_ERR.EPropNotEnough, Wish(2));
        AssertCode(ZALT_ERR.EParamVerify, Wish(3));
        AssertCode(ZALT_ERR.EParamVerify, Open(1, 11));
        AssertCode(ZALT_ERR.EConditionNotMet, Open(1, 1));
        Assert.Equal((8, 0), (Amount("wishBall"), (int)Check()["public"]!["wishCount"]!));
    }

    [Fact]
    public void The_first_visit_of_a_day_finds_an_orb()
    {
        Begin();
        Assert.Equal((1, 1), ((int)Check()["reward"]!["wishBall"]!, Amount("wishBall")));
        Assert.Null(Check()["reward"]);
        Now = Now.AddDays(1);
        Assert.NotNull(Check()["reward"]);
    }

    [Fact]
    public void Boxes_left_shut_are_sent_on()
    {
        Begin();
        Control("set wishBall 9", "all-wishes 55");
        AssertCode(ZALT_ERR.Init, Wish(2));
        AssertCode(ZALT_ERR.Init, Open(1, 1));
        Control("activity end wishTree");
        Assert.Equal(["money", "tili"], // the player's second box, and the first great one
            Client.SignInAsGuest()["system_reward"]!["reward"]!.AsArray().Select(entry => (string)entry!["type"]!));
    }

    [Fact]
    public void The_last_box_brings_its_frame_also_when_it_is_sent_on()
    {
        Begin();
        Control("set wishBall 63");
        for (int wishes = 0; wishes < 70; wishes += 10) AssertCode(ZALT_ERR.Init, Wish(2));
        Control("activity end wishTree");
        Assert.Contains(Client.SignInAsGuest()["system_reward"]!["reward"]!.AsArray(),
            entry => ((string)entry!["type"]!, (int)entry["param"]!) == ("avatarFrame", 10));
    }

    [Fact]
    public void The_last_box_brings_its_frame_and_no_earlier_one_does()
    {
        Begin();
        Control("set wishBall 63");
        for (int wishes = 0; wishes < 70; wishes += 10) AssertCode(ZALT_ERR.Init, Wish(2));
        int[] boxes = Ids(Client.Post("wishTree/progress")["data"]!["private"]!["privateBox"]!);
        Assert.True(boxes.Length > 1);
        foreach (int box in boxes)
        {
            Assert.False(HasFrame());
            AssertCode(ZALT_ERR.Init, Open(1, box));
        }

        Assert.True(HasFrame());

        bool HasFrame() => Client.Call<AvatarFrameListRsp>(CMD.AvatarFrameListReq, new AvatarFrameListReq())
            .Config.Single(frame => frame.AvatarID == 10).Stat == AvatarFrameStat.Owned;
    }

    /// <summary>However often they act, and also after a long absence, the others are done with the last box just as the run ends.</summary>
    [Fact]
    public void The_great_boxes_fall_over_the_whole_run()
    {
        Begin("8d");
        List<int> fallen = [];
        for (int day = 1; day <= 8; day++)
        {
            Now = Now.AddDays(1).AddSeconds(day == 8 ? -60 : 0);
            Control("live 40 wishing");
            fallen.Add(Winners().Length);
        }

        Assert.Equal([1, 2, 3, 4, 5, 6, 7, 7], fallen);
        Assert.InRange((int)Check()["public"]!["wishCount"]!, 1438, 1449); // within a press of the last
    }

    /// <summary>A hundred players who pay for every wish, while the common count takes its course.</summary>
    [Fact]
    public void Gems_spent_on_orbs_bring_back_less_than_the_shop_gives()
    {
        double worth = 0, paid = 0;
        Start(Options);
        for (int guest = 0; guest < 100; guest++)
        {
            ScriptedClient client = SignedIn($"guest-{guest}");
            if (guest == 0) Server.Control.Run("activity start wishTree");
            Server.Control.Run($"as {client.Uid} island 5 1 1 1 1 1");
            Server.Control.Run($"as {client.Uid} set wishBall 63");
            Server.Control.Run($"all-wishes {guest * 14}");
            List<JsonNode?> gains = [];
            for (int press = 0; press < 7; press++)
                gains.AddRange(client.Post("wishTree/wish", new() { ["wishID"] = 2 })["data"]!["reward"]!["reward"]!.AsArray());
            foreach ((string list, int type) in new[] { ("privateBox", 1), ("publicBox", 2) })
            {
                foreach (int box in Ids(client.Post("wishTree/progress")["data"]!["private"]![list]!))
                    gains.AddRange(client.Post("wishTree/reward", new() { ["boxType"] = type, ["boxID"] = box })["data"]!["reward"]!.AsArray());
            }

            worth += gains.Sum(item => GemWorth.Of(Server, (string)item!["type"]!, (long)item["num"]!));
            paid += 63 * 12;
        }

        Assert.InRange(worth / paid, 0.6, 1);
    }

    private static int[] Ids(JsonNode list) => [.. list.AsArray().Select(id => (int)id!)];

    private void Begin(string length = "7d") => Control("island 4 1 1 1 1 1", $"activity start wishTree {length}");

    private JsonObject Wish(int button) => Client.Post("wishTree/wish", new() { ["wishID"] = button });

    private JsonObject Open(int whose, int box) => Client.Post("wishTree/reward", new() { ["boxType"] = whose, ["boxID"] = box });

    private JsonNode Check() => Client.Post("wishTree/check")["data"]!;

    private int[] Winners() => [.. Client.Post("wishTree/progress")["data"]!["public"]!["userList"]!.AsArray().Select(owner => (int)owner!["id"]!)];
}
