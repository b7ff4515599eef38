using System.Text.Json.Nodes;
using pb;
using Tidewarden.Server;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

/// <summary>The toy bank: who may withdraw what, and what becomes of it.</summary>
public sealed class CashOutServerTests : ServerTest
{
    private const string Bank = "EarningOnline.bank.driftwood", Account = "ZEBRA-998877";

    [Theory]
    [InlineData("set redCoin 99", 1, ZALT_ERR.EEarningOnlineCoinNotEnough)]
    [InlineData("set redCoin 5000", 4, ZALT_ERR.EEarningOnlineCoinIslandLimit)]
    [InlineData("cash-out sell-out 1", 1, ZALT_ERR.EEarningOnlineApplyDayLimit)]
    [InlineData("set redCoin 5000", 99, ZALT_ERR.EParamVerify)]
    [InlineData("activity end earningOnline", 1, ZALT_ERR.EActionOffOnline)]
    public void A_tier_has_its_conditions(string command, int tier, ZALT_ERR refusal)
    {
        Begin(tokens: 200);
        Control(command);
        long tokens = Amount("redCoin");
        Assert.Equal((refusal, tokens), (Apply(tier).Head.Code, Amount("redCoin")));
    }

    [Fact]
    public void An_application_is_refused_repeated_and_paid_once()
    {
        Begin(tokens: 250);
        Assert.Equal((ZALT_ERR.Init, 150), (Apply(1, account: "abc").Head.Code, Amount("redCoin")));
        Assert.Equal(ZALT_ERR.EEarningOnlineCoinPersonApplyNum, Apply(1).Head.Code);
        Now = Now.AddMinutes(5);
        Assert.Equal([EarningOnlineAuditStatus.Failed], States());
        JsonObject talk = Client.Post("feedback/get/", new Form { ["limit"] = 30, ["fbType"] = 7 });
        Assert.Equal((1, true), ((int)talk["earningonlineRed"]!, ((string)talk["data"]![0]!["content"]!).Contains("fewer than six")));
        Assert.Equal(0, (int)Client.Post("feedback/get/", new Form { ["limit"] = 30, ["fbType"] = 7 })["earningonlineRed"]!);
        Assert.Empty(Client.Post("feedback/get/", new Form { ["limit"] = 30 })["data"]!.AsArray()); // the menu's is another conversation

        Assert.Equal((ZALT_ERR.Init, 150), (Apply(1, type: 1, again: 1).Head.Code, Amount("redCoin")));
        Assert.Equal(ZALT_ERR.EParamVerify, Apply(1, type: 1, again: 1).Head.Code);
        Now = Now.AddMinutes(5);
        Assert.Equal([EarningOnlineAuditStatus.Again, EarningOnlineAuditStatus.Success], States());
        Control("activity start earningOnline");
        Info();
        Assert.Equal(2, States().Count());
        var gift = Assert.Single(With(player => Server.Game.Get<Mailbox>().Of(player).ToArray()));
        Assert.Equal(["money", "tili"], gift.Prizes.Select(prize => prize.Key));
    }

    [Fact]
    public void A_share_pays_once_for_an_application_and_a_state()
    {
        Begin(tokens: 100);
        Assert.Equal(ZALT_ERR.ERewardHasBeen, Reward(EarningOnlineRewardType.Withdraw)); // nothing was shared
        Apply(1);
        Control("social-post EarningOnlineApply", "social-post EarningOnlineApply", "social-post EarningOnlineReceive");
        Assert.Equal([ZALT_ERR.Init, ZALT_ERR.ERewardHasBeen, ZALT_ERR.ERewardHasBeen],
            [Reward(EarningOnlineRewardType.Withdraw), Reward(EarningOnlineRewardType.Withdraw), Reward(EarningOnlineRewardType.WithdrawSuccess)]);
        Control("cash-audit paid");
        Assert.Equal((ZALT_ERR.Init, 30), (Reward(EarningOnlineRewardType.WithdrawSuccess), Amount("redCoin")));
    }

    [Fact]
    public void A_prize_of_the_wheel_waits_until_it_is_withdrawn()
    {
        Begin(tokens: 60);
        Control("cash-out sector 5");
        Assert.Equal((ZALT_ERR.Init, "phoneCard"), Spin());
        Assert.Equal((ZALT_ERR.ERewardNotHandle, "phoneCard"), Spin());
        Assert.Equal((40, "phoneCard"), (Amount("redCoin"), Info().LotteryReward.Type));
        Assert.Equal(ZALT_ERR.EParamVerify, Apply(0, type: 2).Head.Code); // a card is no money
        Control("activity start earningOnline");
        Assert.Equal("phoneCard", Info().LotteryReward.Type);

        EarningOnlineApplyRpcRsp reply = Client.Call<EarningOnlineApplyRpcRsp>(CMD.ActionEarningOnlineApplyReq,
            new EarningOnlineApplyRpcReq { ApplyType = 2, Channel = "EarningOnline.operator.conch", ChannelType = EarningOnlineChannelType.Phone });
        Assert.Equal("DEMO-0001", reply.PhoneInfo.Serial);
        Assert.Equal("NOT-REAL-0001", reply.PhoneInfo.Pin);
        Assert.Equal("EarningOnline.Phone.never", reply.PhoneInfo.Exp);
        Assert.Equal(20, reply.PhoneInfo.Denomination);
        Assert.Null(Info().LotteryReward);
        Control("cash-out sector 8");
        Assert.Equal((ZALT_ERR.Init, "redCoin"), Spin());
        Assert.Equal(120, Amount("redCoin"));
    }

    [Fact]
    public void Each_friend_fills_a_stage_that_pays_once()
    {
        Begin(tokens: 0);
        Assert.Equal(ZALT_ERR.ERewardCondition, Reward(EarningOnlineRewardType.InviteSuccess, 1));
        Control("cash-out friend 2");
        Assert.Equal([ZALT_ERR.Init, ZALT_ERR.ERewardHasBeen, ZALT_ERR.ERewardCondition],
            [Reward(EarningOnlineRewardType.InviteSuccess, 2), Reward(EarningOnlineRewardType.InviteSuccess, 2),
            Reward(EarningOnlineRewardType.InviteSuccess, 3)]);
        EarningOnlineInfoRpcRsp info = Info();
        Assert.Equal(50, info.Coin);
        Assert.Equal(1, info.RewardedInfo.SuccessRewardNum);
        Assert.Equal(6, info.Withdraws.Count);
        Assert.Equal([false, true], info.RewardedInfo.Invites.Select(friend => friend.IsReward));

        // The next run begins with what the last one still owed.
        Control("activity start earningOnline");
        info = Info();
        Assert.Equal(90, info.Coin);
        Assert.Equal(0, info.RewardedInfo.SuccessRewardNum);
        Assert.Empty(info.RewardedInfo.Invites);
    }

    [Fact]
    public void A_typed_account_is_kept_nowhere()
    {
        Start(Options with { DataFolder = DataFolder });
        Begin(tokens: 100);
        Assert.Equal(ZALT_ERR.Init, Apply(1, account: Account).Head.Code);
        var applications = Client.Call<EarningOnlineApplyListRpcRsp>(CMD.ActionEarningOnlineApplyListReq, new EarningOnlineApplyListRpcReq());
        Assert.Equal("****8877", applications.List[0].ChannelNum);
        Server.Dispose();
        string[] files = Directory.GetFiles(DataFolder, "*", SearchOption.AllDirectories);
        Assert.NotEmpty(files);
        Assert.All(files, file => Assert.Equal(-1, File.ReadAllBytes(file).AsSpan().IndexOf("ZEBRA"u8)));
    }

    private void Begin(int tokens) => Control("island 6 1 1 1 1 1", "activity start earningOnline 2d", $"set redCoin {tokens}");

    private EarningOnlineApplyRpcRsp Apply(int tier, string account = Account, int type = 0, int again = 0) => Client.Call<EarningOnlineApplyRpcRsp>(
        CMD.ActionEarningOnlineApplyReq,
        new EarningOnlineApplyRpcReq
        {
            Stage = tier, ApplyType = type, ApplyID = again, Channel = Bank, Name = "Captain Tinfoil", ChannelNum = account,
        });

    private ZALT_ERR Reward(EarningOnlineRewardType type, int subType = 0) =>
        Client.Call<EarningOnlineRewardRpcRsp>(CMD.ActionEarningOnlineRewardReq, new EarningOnlineRewardRpcReq { Type = type, SubType = subType })
            .Head.Code;

    private (ZALT_ERR Code, string Prize) Spin()
    {
        var reply = Client.Call<EarningOnlineWheelRpcRsp>(CMD.ActionEarningOnlineWheelReq, new EarningOnlineWheelRpcReq());
        return (reply.Head.Code, reply.Reward.Reward[0].Type);
    }

    private EarningOnlineInfoRpcRsp Info() => Client.Call<EarningOnlineInfoRpcRsp>(CMD.ActionEarningOnlineInfoReq, new EarningOnlineInfoRpcReq());

    private IEnumerable<EarningOnlineAuditStatus> States() => Client.Call<EarningOnlineApplyListRpcRsp>(
        CMD.ActionEarningOnlineApplyListReq, new EarningOnlineApplyListRpcReq()).List.Select(application => application.AuditStatus);

}
