using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class WheelEventServerTests : ServerTest
{
    public WheelEventServerTests() => Control("island 6", "unlock all", "set tili 100", "activity start wheelEvent");

    private WheelEventDetailRpcRsp Detail =>
        Client.Call<WheelEventDetailRpcRsp>(CMD.ActionWheelEventDetailReq, new WheelEventDetailRpcReq { Mode = "any" });

    [Fact]
    public void A_level_pays_once_and_a_new_subscriber_gets_the_extra_of_earlier_ones()
    {
        Control("wheel-event kind 5", "wheel-event points 33", "set money 0");
        Assert.True(Detail.HasReward);
        Assert.Equal([1L, 2], Claim().Rewards.Select(level => level.Level));
        long coins = Amount("money");
        Assert.Empty(Claim().Rewards);
        Assert.Equal(ZALT_ERR.ESubscribeNotSubscribe, ClaimVip().Head.Code);

        Control("vip 1h");
        Assert.Equal([("money", coins / 2), ("tili", 2L)], ClaimVip().Rewards.Reward.Select(item => (item.Type, item.Num)));
        Assert.Equal((2L, false), (Detail.ClaimedVIP, Detail.HasReward));

        Control("wheel-event points 58", "activity start WheelLimitedTime 1h");
        CommonRewardItem[] third = [.. Claim().Rewards.Single().Reward.Reward];
        Assert.Equal(("money", coins * 6 / 4 * 3 / 2), (third[0].Type, third[0].Num));
        Assert.Equal(2, third.Length);
    }

    [Fact]
    public void Extras_whose_claim_was_lost_outlive_the_levels_that_follow()
    {
        Control("wheel-event kind 5", "wheel-event points 33", "set money 0");
        Claim();
        long coins = Amount("money");
        Control("vip 1h", "wheel-event points 58");
        Assert.Equal(3, Claim().Rewards.Single().Level);
        Assert.Equal(0, Detail.ClaimedVIP);
        Assert.Equal([("money", coins / 2), ("tili", 2L)], ClaimVip().Rewards.Reward.Select(item => (item.Type, item.Num)));
        Assert.Equal(3, Detail.ClaimedVIP);
    }

    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 3)]
    public void Levels_that_were_not_claimed_come_by_mail_as_the_player_would_have_had_them(bool isSubscriber, int halves)
    {
        Control("wheel-event kind 5", "wheel-event points 16", "set money 0");
        Claim();
        long coins = Amount("money");
        Assert.NotEqual(0, coins);

        Control("activity start wheelEvent", "wheel-event kind 5", "wheel-event points 16", "activity end wheelEvent");
        if (isSubscriber) Control("vip 1h");
        Client.SignInAsGuest();
        MessageCenterMailItem mail = Assert.Single(Client.Post<MessageCenterRsp>("msgcenter/get/").MailList);
        CommonRewardItem prize = Assert.Single(mail.Reward.Reward);
        Assert.Equal(("money", coins * halves / 2), (prize.Type, prize.Num));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_level_that_was_reached_in_happy_hours_brings_their_extra_also_when_they_are_over(bool isByMail)
    {
        Control("wheel-event kind 6", "wheel-event points 8", "activity start WheelLimitedTime 1h", "next-spin destiny");
        AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/play/", new Form { ["multiple"] = 1 }));
        Control("activity end WheelLimitedTime");
        if (!isByMail)
        {
            Assert.Equal(2, Claim().Rewards.Single().Reward.Reward.Count);
            return;
        }

        Control("activity end wheelEvent");
        Client.SignInAsGuest();
        MessageCenterMailItem mail = Assert.Single(Client.Post<MessageCenterRsp>("msgcenter/get/").MailList);
        Assert.Equal(2, mail.Reward.Reward.Count);
    }

    [Theory]
    [InlineData(1, "steal", 1)]
    [InlineData(1, "fire", 0)]
    [InlineData(4, "fire", 1)]
    [InlineData(101, "fire", 1)]
    [InlineData(5, "help", 3)]
    [InlineData(6, "destiny", 10)]
    [InlineData(8, "fire", 0)]
    public void A_sector_counts_with_the_bet(int kind, string sector, int points)
    {
        Control($"wheel-event kind {kind}", $"next-spin {sector}");
        AssertCode(ZALT_ERR.Init, Client.Post("zhuanpan/play/", new Form { ["multiple"] = 3 }));
        Assert.Equal((kind, 3 * points), (Detail.SID, Detail.Score));
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1_000_000, false)]
    public void The_help_sector_is_the_challenges_until_its_last_level_is_done(int points, bool onlyScores)
    {
        Client.SignInAsGuest(); // the client hears of the event by this login
        Control("wheel-event kind 5", $"wheel-event points {points}", "next-spin help");
        Assert.Equal(onlyScores, Client.Post("zhuanpan/play/")["data"]!["help"] is not null);
    }

    [Theory]
    [InlineData(PetRules.Eel, 4)]
    [InlineData(0, 2)]
    [InlineData(99, 2)]
    public void A_shot_with_a_pet_that_has_no_points_of_its_own_counts_like_one_without(int pet, int points)
    {
        Control("wheel-event kind 8");
        Server.Game.Transact(() =>
        {
            Player player = Server.Game.Players.Get(Client.Uid);
            Server.Game.Raise(new ShotPaid(new Shot(player, player, 0, default) { PetId = pet }));
        });
        Assert.Equal(points, Detail.Score);
    }

    private WheelEventRewardRpcRsp Claim() =>
        Client.Call<WheelEventRewardRpcRsp>(CMD.ActionWheelEventRewardReq, new WheelEventRewardRpcReq());

    private WheelEventVIPRewardRpcRsp ClaimVip() =>
        Client.Call<WheelEventVIPRewardRpcRsp>(CMD.ActionWheelEventVipRewardReq, new WheelEventVIPRewardRpcReq());
}
