using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>The windows of the slingshot event, and what a visited friend says.</summary>
public sealed class SlingshotPanelTests : SignedInTest
{
    private static VadedIvorData Data => VadedIvorContext.Instance.Data;

    [Fact]
    public void Swaps_that_wait_come_before_all_other_messages()
    {
        SignIn();
        VadedIvorMsgItemData[] messages =
        [
            .. new[]
            {
                "{'type':1, 'id':1, 'time':50}", "{'type':4, 'changeType':2, 'time':20}", "{'type':4, 'changeType':1, 'time':900}",
                "{'type':2, 'id':2, 'time':5}", "{'type':4, 'changeType':0, 'time':4000}",
            }.Select(text => new VadedIvorMsgItemData(Json(text))),
        ];
        Array.Sort(messages, VadedIvorMsgItemData.SortMsg);
        Assert.Equal([4000, 900, 5, 20, 50], messages.Select(message => message.time));
    }

    [Theory]
    [InlineData(0, 3601, true)]
    [InlineData(0, 3600, false)]
    [InlineData(1, 90000, false)] // there are gifts, however old
    public void Whoever_forgets_their_chime_is_called(int canShot, int secondsAgo, bool isCalled)
    {
        SignIn();
        string friend = $"{{'uid':7, 'canShot':{canShot}, 'lastRefreshTime':{NewDays.LocalTimeStamp - secondsAgo}}}";
        Assert.Equal(isCalled, new VadedIvorFriendItemData(Json(friend), 3600).NeedCallback);
    }

    [Fact]
    public void A_call_goes_out_by_the_platform_and_the_player_stays()
    {
        foreach (string command in (string[])["island 5 3 3 3 3 3", "unlock all", "guides-seen all", "activity start slingshot 5d"])
            Server(command);
        Play.SignInAccount("Ada").ExpectWheelFree();
        int friend = FriendMgr.Instance.GetFriendListByType([FriendType.FBandTencent])[0].Uid;
        Server($$"""answer slingshot/friends/ [{"uid":{{friend}},"canShot":0,"lastRefreshTime":1}]""");
        VadedIvorFriendPanel.Show();
        Play.Until(() => Find<Text>("VadedIvorFriendPanel/0/Visit/Face/Label")?.Value == "Call", () => "there is nobody to call");
        Play.Click("VadedIvorFriendPanel/0/Visit").Click("SocialSheet/Send").Seconds(1);
        Assert.Contains("BirdRecall", Server("social-sent"));
        Assert.True(UIManager.Instance.IsWinShowing(WinID.VadedIvorFriendPanel));
    }

    [Fact]
    public void Without_an_exchange_left_every_box_stays_shut()
    {
        Enter("stock baby 1 1 1 1 1 1", "set diamond 0");
        Play.Open(WinID.VadedIvorExchangePanel, null);
        Assert.Equal("box2", Find<Skeleton>("List/ExchangeRow/Box")!.Current()!.Animation.Name);
        Data.SetExchangeLimit(0);
        EventCenter.Invoke(EventNames.VadedIvorUpdateProp);
        Assert.Equal("box1", Find<Skeleton>("List/ExchangeRow/Box")!.Current()!.Animation.Name);
        Assert.Contains("#FF0000", Find<Text>("Container/Count/Label")!.Value);

        // Nothing is asked of the server, and nothing is lost.
        Play.Click("ExchangeRow/Look").Click("VadedIvorRewardPanel/Once").Seconds(1);
        Assert.Equal([1, 1, 1, 1, 1, 1], Data.selfProps);

        // Nor are gems sold for a second box.
        Play.Open(WinID.VadedIvorRewardPanel, 3).Click("VadedIvorRewardPanel/Pay").Seconds(1);
        Assert.False(UIManager.Instance.IsWinOpened(WinID.UIPayVerify));
    }

    [Fact]
    public void A_refused_exchange_leaves_charms_and_window_as_they_are()
    {
        Enter("stock baby 1 1 1 0 0 0");
        Play.Open(WinID.VadedIvorExchangePanel, null).Click("ExchangeRow/Open").AllowError("action/reward");
        Server("refuse 1 128129 action/reward");
        Play.Click("VadedIvorRewardPanel/Once").Seconds(1);
        Assert.Equal([1, 1, 1, 0, 0, 0], Data.selfProps);
        Assert.Equal((0, true), (Data.HasExchangeGiftCount, UIManager.Instance.IsWinShowing(WinID.VadedIvorRewardPanel)));
    }

    [Fact]
    public void When_the_event_has_ended_the_boxes_are_out_of_reach()
    {
        EnterFor("60s", "stock baby 1 1 1 0 0 0");
        Play.Open(WinID.VadedIvorExchangePanel, null);
        Play.Until(() => !ActivityCenterMgr.Instance.IsActivityShow(ActivityName.VadedIvor), () => "the event goes on", 90);
        Play.Click("ExchangeRow/Open").Seconds(1.5);
        Assert.False(UIManager.Instance.IsWinShowing(WinID.VadedIvorExchangePanel) || UIManager.Instance.IsWinShowing(WinID.VadedIvorRewardPanel));
    }

    [Fact]
    public void A_friend_says_one_thing_at_a_time_and_speaks_up_when_nothing_happens()
    {
        Enter();
        VadedIvorFriendHead head = VadedIvorContext.Instance.View!.friendHead;
        CoroutineProxy.Start(VadedIvorContext.Instance.EnterFriend(int.Parse(Server("chime-friend full")), isDirectlyEnter: false));
        Play.Until(() => !Data.isSelfSecne, () => "the player is not at the friend's").ExpectChime();
        head.OnMiss();
        string said = Find<Text>("FriendHead/Bubble/Text")!.Value;
        head.OnHit();
        Assert.Equal(said, Find<Text>("FriendHead/Bubble/Text")!.Value);
        Assert.Contains(said, Language.GetArray("VadedIvor.friendBubble.miss"));
        Play.Seconds(29);
        Assert.Null(Find<Text>("FriendHead/Bubble/Text"));
        Play.Seconds(2);
        Assert.Contains(Find<Text>("FriendHead/Bubble/Text")!.Value, Language.GetArray("VadedIvor.friendBubble.standBy"));
    }

    private void Enter(params string[] commands) => EnterFor("5d", commands);

    private void EnterFor(string length, params string[] commands)
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "guides-seen all", "befriend 3", $"activity start slingshot {length}");
        Server("chime no-lesson");
        foreach (string command in commands) Server(command);
        Play.ToChime();
    }
}
