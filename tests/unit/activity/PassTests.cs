using pb;
using Tidewarden.Play;
using Tidewarden.Wire;

namespace Tidewarden.UnitTests;

public sealed class PassTests : WorldTest
{
    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(99, 1, 99)]
    [InlineData(100, 2, 0)]
    [InlineData(260, 3, 10)]
    [InlineData(470, 4, 20)]
    public void Medals_make_levels(uint medals, int level, long left)
    {
        var data = new PassRuntimeData();
        uint[] needs = [0, 100, 150, 200];
        data.ParseData(new PassData
        {
            PassMedal = medals, Rewards = { needs.Select((need, i) => new PassRewardGroup { Id = (uint)i + 1, NeedMedal = need }).Reverse() },
        });
        Assert.Equal(level, data.CurrentLevel);
        Assert.Equal(left, data.CurrentExp);
        Assert.False(data.IsLvUp);
    }

    [Fact]
    public void Without_the_pass_only_the_free_track_is_claimed()
    {
        var data = new PassRuntimeData();
        data.ParseData(new PassData { PassMedal = 10, Rewards = { new PassRewardGroup { Id = 1 }, new PassRewardGroup { Id = 2, NeedMedal = 99 } } });
        Assert.Equal(1, data.CountRewardsToClaim());
        data.ClaimAllRewards();
        Assert.True(data.LevelData[0].GotFreeReward);
        Assert.False(data.LevelData[0].GotPassReward);
        Assert.False(data.LevelData[1].GotFreeReward);
        data.ActivePass();
        Assert.Equal((true, 1), (data.HaveRewardToCliam(), data.CountRewardsToClaim()));
    }
}

public sealed class PassWindowTests : PayTest
{
    [Fact]
    public void A_row_knows_what_is_taken_after_the_season_was_asked_for_again()
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all", "activity start passMedal 1h", "medals level 3");
        Do("jump Pass; wait 3");
        CoroutineProxy.Start(PassMgr.Instance.RequestInfo(null, needShowLoading: false));
        Do("wait 1; click 1/Free; claim; wait 1");
        Assert.True(NodeSearch.Find("UIPass/1")!.Require<UIPassListItem>().IsHasGotReward(isFree: true));
    }

    [Fact]
    public void Medals_of_a_spin_that_ends_under_a_reward_do_not_undo_those_of_the_next_reward()
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all", "activity start passMedal 1h", "medals level 3");
        long before = PassMgr.Instance.Data.TotalExp;
        Do("reward tili 1; wait 1; reward passMedal 191");
        PassMgr.Instance.ClientSendReceiveMedal(5, noAnim: true);
        Do("claim; claim; wait 1");
        Assert.Equal(before + 196, PassMgr.Instance.Data.TotalExp);
    }

    [Fact]
    public void Medals_of_a_spin_that_a_reward_overtakes_count_once()
    {
        SignIn("island 4 1 1 1 1 1", "unlock all", "guides-seen all", "activity start passMedal 1h", "medals level 3");
        Do("server next-spin destiny; click WheelButton; frames 5; reward passMedal 20; claim; wait 5; expect-medals");
    }
}

public sealed class PassServerTests : ServerTest
{
    private const string Reward = "watchGo/pass/reward", Exchange = "watchGo/pass/exchange";

    public PassServerTests() => Control("island 3", "unlock all", "set tili 500", "set diamond 1000", "activity start passMedal");

    [Fact]
    public void A_reward_needs_its_level_and_its_track_and_comes_once()
    {
        Control("medals level 2");
        Assert.Equal(ZALT_ERR.EPassLessMedal, Claim(4, "free").Ret);
        Assert.Equal(ZALT_ERR.EPassNotPay, Claim(3, "pay").Ret);
        Assert.Equal(ZALT_ERR.EPassData, Claim(3, "both").Ret);
        Assert.NotEmpty(Claim(3, "free").Data.Reward);
        Assert.Equal(ZALT_ERR.EPassHasReceive, Claim(3, "free").Ret);
        Assert.Equal(3, Info().Rewards.Count(level => Claim((int)level.Id, "free").Ret != ZALT_ERR.EPassLessMedal));
        Assert.Equal(ZALT_ERR.EPassHasReceive, Ask<passReceiveAllResp>("watchGo/pass/receiveAll").Ret);
    }

    [Fact]
    public void Levels_are_sold_with_the_pass_and_not_beyond_the_top()
    {
        Control("medals 170");
        Assert.Equal(ZALT_ERR.EPassNotPay, Buy(1).Ret);
        Control("pass");
        Assert.Equal(ZALT_ERR.EPassData, Buy(0).Ret);
        Assert.Equal(ZALT_ERR.EPassData, Buy(30).Ret);
        Assert.Equal(ZALT_ERR.EDiamondNotEnough, Buy(29).Ret);
        passExchangeItem bought = Buy(2).Data;
        Assert.Equal((140u + 180 + 220, 900u), (bought.PassMedal, bought.Diamond));
    }

    [Fact]
    public void A_new_season_begins_with_nothing_and_what_was_reached_waits_as_a_gift()
    {
        Control("medals 500", "pass");
        Claim(2, "pay");
        Assert.Equal((1u, 500u), (Info().PayLock, Info().PassMedal));
        Control("activity start passMedal", "grant passMedal 7");
        PassData fresh = Info();
        Assert.Equal((0u, 7u), (fresh.PayLock, fresh.PassMedal));
        Assert.DoesNotContain(fresh.Rewards, level => level.PayReceive == 1);
        Assert.NotNull(Client.SignInAsGuest()["system_reward"]);
    }

    private PassData Info() => Ask<passInfoResp>("watchGo/pass/info").Data;

    private passRewardResp Claim(int level, string track) => Ask<passRewardResp>(Reward, new Form { ["id"] = level, ["rType"] = track });

    private passExchangeResp Buy(int levels) => Ask<passExchangeResp>(Exchange, new Form { ["level"] = levels });

    private T Ask<T>(string path, Form? form = null) where T : Google.Protobuf.IMessage, new() =>
        Messages.Parse<T>(Client.Send(path, Client.Complete(form)));
}
