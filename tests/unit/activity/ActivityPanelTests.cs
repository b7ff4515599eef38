using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class ActivityPanelTests : MainScreenTest
{
    private const string Entrance = "TopRight/activity";

    private static ActivityCenterMgr Center => ActivityCenterMgr.Instance;

    [Fact]
    public void Daily_dots_go_when_opened_and_come_back_with_the_day_but_the_groups_only_in_the_first_week()
    {
        SignIn();
        for (int day = 0; day < 2; day++)
        {
            Play.Expect(Entrance + "/RedPoint").Click(Entrance + "/Icon");
            Play.Expect("giftCode/RedPoint").Click("giftCode/Container").ExpectWindow(WinID.BonusExchangePanel).Close(WinID.BonusExchangePanel);
            Play.Expect("groupBanner/RedPoint").ExpectNo("giftCode/RedPoint", 0).Click("groupBanner/Container");
            Play.ExpectWindow(WinID.UIJoinFbGroup).Close(WinID.UIJoinFbGroup).Click("UIActionActivity/Close").ExpectNo(Entrance + "/RedPoint", 1);
            EventCenter.Invoke(EventNames.NewDays);
        }

        Global.IsAppVerify = true;
        Assert.False(Center.GetActDataByID("giftCode").IsNotice);
        Global.userData.RegisterTimestamp -= 8 * NewDays.SecondPerDay;
        Assert.False(new ActDataGroupBanner(Json("{'id':'groupBanner', 'content':7}")).IsNotice);
    }

    [Fact]
    public void The_entrance_turns_twice_when_the_panel_closes_and_goes_with_the_last_banner()
    {
        SignIn();
        Node icon = NodeSearch.Find(Entrance + "/Icon/Icon")!;
        Play.Click(Entrance + "/Icon").Expect("Scroll/giftCode");
        UIManager.Instance.CloseWin(WinID.UIActionActivity);
        float turned = 0;
        for (int frame = 0; frame < Time.FrameRate; frame++)
        {
            Vector3 before = icon.Right;
            Play.Frames(1);
            turned += float.RadiansToDegrees(MathF.Atan2(Vector3.Cross(before, icon.Right).Z, Vector3.Dot(before, icon.Right)));
        }

        Assert.Equal(-720, turned, 1f);
        foreach (ActivityData data in Center.GetActivityDataForPosition(ActivityPosition.ActivityPanel))
            data.SetDoneStatus(true);
        Play.ExpectNo(Entrance, 0.1).Open(WinID.UIActionActivity).Expect("UIActionActivity/Empty");
    }

    [Fact]
    public void What_waits_for_an_island_comes_within_a_second_of_it_and_a_banner_without_a_countdown_goes_as_soon()
    {
        SignIn("activity start wishTree");
        Play.Click(Entrance + "/Icon").Expect("Scroll/bindAccount").ExpectNo("Scroll/wishTree", 0);
        Global.islandData.islandId = 2;
        Play.Expect("wishTree/Flag", 1.2).Click("bindAccount/Container").ExpectWindow(WinID.UIGuestAccountBinding).Seconds(1);
        Center.SetActivityDoneStatus("bindAccount", isDone: true);
        Play.Close(WinID.UIGuestAccountBinding).Expect("Scroll/giftCode").ExpectNo("Scroll/bindAccount", 0);
        Play.ExpectReport("|1005|113|1");
    }

    [Fact]
    public void A_guide_holds_the_list_at_its_banner_and_the_input_comes_back_if_that_goes_while_its_padlock_opens()
    {
        SignIn("island 4 0 0 0 0 0", "unlock all", "activity start pic", "activity start fruit",
            "activity start scratchCard");
        Play.LockActivity("dungeon", 4, unlocked: true).GuideToPadlock().Click(Entrance + "/Icon").Seconds(2.5);
        ScrollView list = Find<ScrollView>("UIActionActivity/Scroll")!;
        int count = Center.GetActivityDataForPosition(ActivityPosition.ActivityPanel).Count;
        Assert.Equal(1 - 3f / (count - 1), list.VerticalPosition, 0.01f);
        Assert.False(list.Enabled);
        Play.Click("dungeon/Container").Expect("dungeon/Lock/Spine", 0.1);
        Assert.True(list.Enabled);
        Center.SetActivityDoneStatus("dungeon", isDone: true);
        Play.ExpectInput(1);
    }

    [Fact]
    public void The_gift_codes_open_by_themselves_once_a_day_and_keep_the_queue_until_they_close()
    {
        SignIn();
        Play.Seconds(2); // for a quiet moment
        Global.islandData.islandId = DynamicConfig.GetInt(DynamicConfigKeys.ShowGiftCodeIslandId);
        CoroutineProxy.Start(SimpleActivityMgr.Instance.AutoShowBonusPanel());
        bool next = false;
        GameStartTask.QueueCall(() => next = true);
        Play.ExpectWindow(WinID.BonusExchangePanel).Seconds(1);
        Assert.False(next);
        Play.Close(WinID.BonusExchangePanel).Until(() => next, () => "the queue is stuck");
        CoroutineProxy.Start(SimpleActivityMgr.Instance.AutoShowBonusPanel());
        Play.Seconds(1).ExpectWindow(MainScreen, 0);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(10)]
    [InlineData(60)]
    public void Closed_from_outside_the_reward_window_finishes_its_record_with_all_rewards(int frames)
    {
        SignIn();
        long before = Global.userData.Money.Value;
        var info = new RewardDisplayInfo(Json(Server("grant " + string.Join(' ', Enumerable.Range(1, 7).Select(amount => $"money {amount}")))));
        int finished = 0;
        CoroutineProxy.Start(UIActivityReward.Show(new UIActivityReward.Param(info.SetCompleteCallback(() => finished++))));
        Play.ExpectWindow(WinID.UIActivityReward).Frames(frames).Close(WinID.UIActivityReward).ExpectWheelFree(1).ExpectCounters();
        Assert.Equal([1, 2, 3, 4, 5, 6, 7], info.commonRewardData.RewardList.Select(entry => entry.minNum));
        Assert.Equal((1, before + 28), (finished, Global.userData.Money.Value));
    }

    [Fact]
    public void Only_rare_rewards_glow_and_a_window_without_any_closes_at_once()
    {
        SignIn();
        Play.ActivityReward("money 1 diamond 1 money 2 money 3 money 4 diamond 2 money 5");
        foreach (string rare in (string[])["Shell2", "Shell1"])
        {
            Play.Seconds(1.5);
            Assert.Equal(rare, Assert.Single(NodeSearch.Matches("UI_ActivityReward/Glow/Ring")).Parent!.Parent!.Name);
            Play.Click("UI_ActivityReward/Claim");
        }

        bool finished = false;
        Play.ExpectCounters();
        CoroutineProxy.Start(UIActivityReward.Show(new UIActivityReward.Param(new RewardDisplayInfo().SetCompleteCallback(() => finished = true))));
        Play.Until(() => finished, () => "the record is not finished", 2).ExpectWheelFree().ExpectNo("UI_ActivityReward", 1);
    }

    [Theory]
    [InlineData(null, "")]
    [InlineData("", "")]
    [InlineData("fire steal help", "Attack | Raid | Help")]
    public void The_list_of_credits_has_a_line_between_its_rows(string? types, string shown)
    {
        SignIn();
        ScratchCardMgr.Instance.Data = new ScratchCardData();
        foreach (string type in types?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [])
            ScratchCardMgr.Instance.Data.eventCfg[type] = 2;
        GameAssetRequest request = GameAssets.LoadAsync<Template>("ScratchCard/GainCreditList");
        Play.Until(() => request.IsFinished, () => "the list does not load");
        Node list = request.As<Template>()!.Instantiate(NodeSearch.Find("UI_Main"));
        Assert.Equal(shown,
            string.Join(' ', list.Children.Where(child => child.Active).Select(child => child.Find("Name")?.Get<Text>()!.Value ?? "|")));
    }
}
