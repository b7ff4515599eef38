using pb;

namespace Tidewarden.UnitTests;

/// <summary>The hamster's party on the server.</summary>
public sealed class PartyServerTests : ServerTest
{
    [Fact]
    public void A_draw_that_is_refused_costs_nothing()
    {
        AssertCode(ZALT_ERR.EActionOffOnline, Draw(1));
        Begin();
        Control("set razur 8");
        AssertCode(ZALT_ERR.EPopsNotEnough, Draw(10));
        AssertCode(ZALT_ERR.EParamVerify, Draw(3));
        AssertCode(ZALT_ERR.EConditionNotMet, Claim(1));
        Assert.Equal(8, Amount("razur"));
        RazurLotteryRsp reply = Draw(1);
        Assert.Equal(7, reply.Cake);
        Assert.Equal(1, reply.LotteryTimes);
        Assert.Equal(7, Amount("razur"));
    }

    [Fact]
    public void The_first_visit_of_a_run_finds_carrots()
    {
        Begin();
        Assert.Equal(0, Amount("razur"));
        Info();
        long found = Amount("razur");
        Assert.Equal((true, found), (found > 0, Info().Cake));
    }

    [Fact]
    public void A_grand_prize_can_be_won_once_even_within_one_press()
    {
        Begin();
        Control("set razur 9", "set diamond 0", "next-cell 7 7 1 2 2 2 2 2 2 2");
        RazurLotteryRsp reply = Draw(10);
        Assert.Equal(["pet", "diamond", "wheelBodySkin"], reply.Reward.Reward.Take(3).Select(item => item.Type));
        Assert.Equal((7, true), (reply.LotterySteps[0], reply.IsBigPrize));
        Assert.Equal([(1, "diamond"), (7, "diamond")], reply.ReplaceReward.Select(cell => ((int)cell.Id, cell.Reward[0].Type)));
        Assert.Equal("diamond", Info().TableReward.Single(cell => cell.Id == 7).Reward[0].Type);
    }

    [Fact]
    public void Boxes_open_once_in_any_order_and_those_left_shut_are_sent_on()
    {
        Begin();
        Control("party-draws 10");
        AssertCode(ZALT_ERR.Init, Claim(3));
        AssertCode(ZALT_ERR.ERewardFailed, Claim(3));
        AssertCode(ZALT_ERR.Init, Claim(1));
        Assert.Equal([true, false, true, false], Info().StageReward.Take(4).Select(stage => stage.Received));

        Control("activity end dodivUvozi", "activity start dodivUvozi");
        Assert.Equal("money", (string)Client.SignInAsGuest()["system_reward"]!["reward"]!.AsArray().Single()!["type"]!);
        Assert.Equal((0, false), (Info().LotteryTimes, Info().StageReward[0].Received));
    }

    [Fact]
    public void The_news_begins_with_wins_and_made_up_guests_add_to_it()
    {
        Begin();
        int before = Info().Broad.Count;
        Assert.InRange(before, 5, 15);
        Control("live 30 partying");
        Assert.NotEqual(before, Info().Broad.Count);
    }

    /// <summary>A hundred guests who pay for every draw up to the last box, ten at a time.</summary>
    [Fact]
    public void Gems_spent_on_carrots_bring_back_less_than_the_shop_gives()
    {
        double worth = 0, paid = 0;
        Start(Options);
        for (int guest = 0; guest < 100; guest++)
        {
            ScriptedClient client = SignedIn($"guest-{guest}");
            Server.Control.Run($"as {client.Uid} island 5 1 1 1 1 1");
            if (guest == 0) Server.Control.Run("activity start dodivUvozi");
            Server.Control.Run($"as {client.Uid} set razur 63");
            var gains = new List<CommonRewardItem>();
            for (int press = 0; press < 7; press++) gains.AddRange(Draw(client, 10).Reward.Reward);
            for (int stage = 1; stage <= 9; stage++) gains.AddRange(Claim(client, stage).Reward.Reward);
            worth += gains.Sum(item => GemWorth.Of(Server, item.Type, item.Num));
            paid += 63 * 170 / 15.0;
        }

        Assert.InRange(worth / paid, 0.6, 1);
    }

    private static RazurLotteryRsp Draw(ScriptedClient client, int times) =>
        client.Call<RazurLotteryRsp>(CMD.ActionRazurLotteryReq, new RazurLotteryReq { MultiPle = times });

    private static RazurStageRewardRsp Claim(ScriptedClient client, int stage) =>
        client.Call<RazurStageRewardRsp>(CMD.ActionRazurStageRewardReceiveReq, new RazurStageRewardReq { Stage = stage });

    private static void AssertCode(ZALT_ERR expected, RazurLotteryRsp reply) => Assert.Equal(expected, reply.Head.Code);

    private static void AssertCode(ZALT_ERR expected, RazurStageRewardRsp reply) => Assert.Equal(expected, reply.Head.Code);

    private void Begin() => Control("island 5 1 1 1 1 1", "activity start dodivUvozi");

    private RazurInfoRsp Info() => Client.Call<RazurInfoRsp>(CMD.ActionRazurInfoReq, new RazurInfoReq());

    private RazurLotteryRsp Draw(int times) => Draw(Client, times);

    private RazurStageRewardRsp Claim(int stage) => Claim(Client, stage);
}
