using pb;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>When an offer may be made, and which way it takes.</summary>
public sealed class SceneSubsidyTests : SignedInTest
{
    [Theory]
    [InlineData(5, 3, 1, 1, "Share Advertising Share")]
    [InlineData(1, 2, 1, 1, "Advertising Share Advertising")]
    [InlineData(1, 2, 1, 0, "Advertising Advertising Advertising")]
    [InlineData(1, 2, 0, 1, "Share Share Share")]
    [InlineData(0, 2, 1, 1, "Share Share Share")]
    [InlineData(0, 0, 1, 1, "None None None")]
    [InlineData(1, 0, 0, 1, "None None None")]
    public void The_open_ways_take_turns(int adOrder, int shareOrder, int ad, int share, string ways)
    {
        SignIn();
        Global.IsHideShareEntry = false; // as for an account: a guest cannot share
        Assert.Equal(ways, string.Join(' ',
            Enumerable.Range(0, 3).Select(times => Scene(times, 0, -1, -1, adOrder, shareOrder, ad, share).GetCurrentTriggerWay())));
    }

    [Theory]
    [InlineData(99, 99, -1, -1, 0, true)]
    [InlineData(0, 0, 0, -1, 0, false)]
    [InlineData(4, 0, 5, -1, 0, true)]
    [InlineData(4, 0, 5, -1, 1, false)] // what is stored counts as offered
    [InlineData(9, 2, -1, 3, 0, true)]
    [InlineData(9, 3, -1, 3, 0, false)]
    public void An_offer_ends_with_its_limits(int offered, int rewarded, int offers, int rewards, int stored, bool isOpen)
    {
        SignIn();
        SceneSubsidyData scene = Scene(offered, rewarded, offers, rewards);
        for (int i = 0; i < stored; i++) scene.storageList.Add(new SceneSubsidyStorageData(new RewardData(), ""));
        Assert.Equal(isOpen, scene.IsTriggerAble());
    }

    [Fact]
    public void An_offer_is_closed_while_its_activity_is_off_and_no_film_is_loaded_unless_the_setting_says_otherwise()
    {
        SignIn("island 2 0 0 0 0 0", "next-ad no-fill");
        Assert.False(Scene(0, 0, -1, -1, activity: "pic").IsTriggerAble());
        Assert.True(SceneSubsidyMgr.Instance.GetSceneData("lottery").IsTriggerAble());
        Assert.False(SceneSubsidyMgr.Instance.IsTriggerAble("lottery"));
        DynamicConfig.Put(DynamicConfigKeys.AdEntranceSwitchByAdStatus, "0");
        Play.Until(() => SceneSubsidyMgr.Instance.IsTriggerAble("lottery"), () => "the lottery is closed");
    }

    [Theory]
    [InlineData("steal", "king-at 0", 1, "steal")]
    [InlineData("fire", "next-target shield", 2, "attack")]
    public void A_poor_round_puts_a_prize_into_the_chest_and_leads_back_to_the_wheel(string round, string command, int rounds, string scene)
    {
        SignIn("island 2", "unlock all", "guides-seen all", "set tili 40", "king-loot 1000");
        Play.Until(() => SceneSubsidyMgr.Instance.IsTriggerAble(scene), () => "there is no film for it");
        for (int played = 0; played < rounds; played++)
        {
            Server(command);
            Play.Spin(round).Pick().ConfirmResult().ExpectWheelFree();
        }

        Assert.Single(SceneSubsidyMgr.Instance.GetSceneData(scene).storageList);
    }

    [Fact]
    public void A_lost_list_is_asked_for_again_after_the_next_request()
    {
        SignIn("refuse 1 100018 videoAD/pullNew");
        Play.Until(() => SceneSubsidyMgr.Instance.GetSceneData("tili").Id == 1, () => "the offers have not come");
    }

    [Fact]
    public void A_reward_that_the_server_has_granted_already_is_fetched_without_a_word()
    {
        SignIn("set tili 0");
        Play.Until(() => SceneSubsidyMgr.Instance.HasTriggerNoEnergyScene, () => "there is no bottle");
        Server("""answer videoAD/pop {"popCount":1,"extra":{"reward":[]}}""");
        Server("""answer videoAD/reward {"reward":[{"type":"tili","num":8}],"tili":8}""");
        CoroutineProxy.Start(SceneSubsidyMgr.Instance.ReportTrigger("tili", justCheck: false, null, isFromStorage: false));
        Play.Claim();
        Assert.False(SceneSubsidyMgr.Instance.HasTriggerNoEnergyScene);
    }

    [Fact]
    public void A_reward_whose_claim_got_no_answer_is_claimed_again_after_the_next_request()
    {
        Play.AllowError("url=");
        SignIn("set tili 0");
        Play.Until(() => SceneSubsidyMgr.Instance.HasTriggerNoEnergyScene, () => "there is no bottle");
        CoroutineProxy.Start(SceneSubsidyMgr.Instance.ReportTrigger("tili", justCheck: false, null, isFromStorage: false));
        Play.Seconds(1);
        Server("drop 99 videoAD/reward");
        Routine claim = CoroutineProxy.Start(SceneSubsidyMgr.Instance.GetReward(SceneSubsidyMgr.Instance.GetSceneData("tili"), isShowLoading: true));
        Play.Until(() => claim.IsDone, () => "the claim goes on");
        Server("mend");
        HTTP.Submit(URLs.ActionList);
        Play.Claim();
        Assert.Equal("6", Server("get tili"));
    }

    [Fact]
    public void An_offer_that_is_open_at_midnight_goes_and_counts_for_neither_day()
    {
        SignIn("set tili 0");
        Play.Until(() => SceneSubsidyMgr.Instance.HasTriggerNoEnergyScene, () => "there is no bottle");
        bool isOver = false;
        SceneSubsidyMgr.Instance.Trigger("tili", (_, _) => isOver = true, isAuto: false, "");
        Play.ExpectWindow(WinID.UIConfirmAdvertising);
        Server("next-day");
        EventCenter.Invoke(EventNames.NewDays);
        Play.ExpectWindow(MainScreen).Seconds(2);
        Assert.Equal((true, ""), (isOver, Server("ad-day")));
    }

    [Fact]
    public void A_bottle_that_was_promised_yesterday_goes_if_the_energy_has_come_back()
    {
        SignIn("set tili 0");
        Play.Until(() => SceneSubsidyMgr.Instance.HasTriggerNoEnergyScene, () => "there is no bottle");
        Server("grant tili 30");
        Server("next-day");
        EventCenter.Invoke(EventNames.NewDays);
        Play.Until(() => SceneSubsidyMgr.Instance.GetSceneData("tili").Id == 1, () => "the new day's offers have not come");
        Assert.False(SceneSubsidyMgr.Instance.IsTriggerAble("tili"));
    }

    [Fact]
    public void The_lotterys_window_stays_as_long_as_the_present_day_has_a_film_left()
    {
        SignIn("island 2 0 0 0 0 0");
        Play.Until(() => SceneSubsidyMgr.Instance.IsTriggerAble("lottery"), () => "the lottery is closed");
        Play.Open(WinID.UIAdvertisingLottery); // with an offer that is not the present day's
        EventCenter.Invoke(EventNames.AdvertisingLotteryReward, new AdvertisingLotteryReward(0, new RewardDisplayInfo("money", 50)));
        Play.Claim().Seconds(1).ExpectWindow(WinID.UIAdvertisingLottery);
    }

    private static SceneSubsidyData Scene(
        int offered, int rewarded, int offers, int rewards, int adOrder = 1, int shareOrder = 0, int ad = 1, int share = 1, string activity = "") =>
        new(new VideoADPullItemRsp
        {
            Ad = ad, Share = share, PopCount = offered, RewardCount = rewarded,
            Cfg = new VideoADConfig
            {
                Name = "worldChat", AdValue = adOrder, ShareValue = shareOrder, PopLimit = offers, RewardLimit = rewards, ActionID = activity,
            },
        });
}
