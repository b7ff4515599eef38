using Tidewarden.Play;

namespace Tidewarden.UnitTests;

public sealed class UnionGiftPlayTests : SignedInTest
{
    private const string Row = "DonationOther", CardRow = "GuardCardOther";

    [Fact]
    public void An_ask_names_the_first_reason_why_it_cannot_be_answered()
    {
        // Piece 1 came from a friend, of piece 2 there are two, and of piece 4 none.
        // It is the same with the cards 101, 102 and 104; 103 is the last copy.
        SignIn("island 5 3 3 3 3 3", "unlock all", "union-join member Gull Watch", "befriend 1", "activity start pic 5d", "stock piece 0 2",
            "friend-gives piece 1", "friend-card 101", "card 102 2", "card 103 1");
        Play.Jump(JumpType.Union).Until(() => UIPuzzle.Data?.IsDataBack == true, () => "the puzzle is not there").ExpectUnion();
        int mate = UnionData.Instance.MyData.GetMemberData().Find(member => member.BaseData.Uid != Global.userData.uid)!.BaseData.Uid;
        const int Stranger = 1;
        foreach ((string row, string kind, int id, bool isMate, bool isOpen, bool isReceived, bool canSend, string reason) in
            ((string, string, int, bool, bool, bool, bool, string)[])
            [
                (Row, "baby", 4, false, false, true, false, ""),
                (Row, "baby", 4, false, false, true, true, "HasReceive"),
                (Row, "baby", 4, false, false, false, true, "HasExpire"),
                (Row, "baby", 4, false, true, false, true, "ActivityOffline"),
                (Row, "piece", 4, false, true, false, true, "HasLeft"),
                (Row, "piece", 4, true, true, false, true, "NotEnough"),
                (Row, "piece", 1, true, true, false, true, "IsAllFriendSend"),
                (CardRow, "guardCard", 104, false, false, true, false, ""),
                (CardRow, "guardCard", 104, false, false, true, true, "HasReceive"),
                (CardRow, "guardCard", 104, false, false, false, true, "HasExpire"),
                (CardRow, "guardCard", 104, false, true, false, true, "HasLeft"),
                (CardRow, "guardCard", 104, true, true, false, true, "NotEnough"),
                (CardRow, "guardCard", 101, true, true, false, true, "IsAllFriendSend"),
                (CardRow, "guardCard", 103, true, true, false, true, "CardCannotSend"),
            ])
        {
            var extra = new UnionDotationExtraMsg(UnionDotationExtraMsg.CreateJson(1, UserData.ServerTime + (isOpen ? 60 : 0), kind, id, 1))
            {
                hasReceive = isReceived, canSend = canSend,
            };
            (string Tip, bool IsGrey, bool IsLocked) pressed = Press(row, new ChatMsg { senderID = isMate ? mate : Stranger, extralInfo = extra });
            string tip = reason == "" ? "" : Language.GetText($"Union.Dotation.Chat.TopTips.{reason}");
            Assert.Equal((row, reason, tip, true, false), (row, reason, pressed.Tip, pressed.IsGrey, pressed.IsLocked));
        }

        foreach ((string row, string kind, int id) in ((string, string, int)[])[(Row, "piece", 2), (CardRow, "guardCard", 102)])
        {
            var extra = new UnionDotationExtraMsg(UnionDotationExtraMsg.CreateJson(1, UserData.ServerTime + 60, kind, id, 1));
            Assert.Equal((false, false), Look(row, new ChatMsg { senderID = mate, extralInfo = extra }, out _));
            Assert.Equal((true, true), Look(row, new ChatMsg { senderID = Global.userData.uid, extralInfo = extra }, out _));
        }
    }

    [Fact]
    public void An_ask_that_nobody_would_hear_is_not_sent()
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "union-join member Gull Watch", "activity start pic 5d");
        Play.Jump(JumpType.Union).ExpectChat().Click("UI_UnionChatArea/Ask").Click("PieceProps/2/Off");
        MyChatMgr.Instance.LeaveRoom(MyChatMgr.RoomType.Union);
        Play.Seconds(1).Click("SendRequest").Seconds(1);
        Assert.Equal((1, true), (TopTip.Pending.Count, UIManager.Instance.IsWinOpened(WinID.UIUnionRequestDotation)));
        UnionManager.Instance.InitSendInfo();
        Play.Seconds(1);
        Assert.Equal(0, UnionManager.Instance.GetDotationDataDict()["piece"].hasRequestCount);
    }

    [Fact]
    public void Mates_ask_in_words_of_their_own()
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "union-join member Gull Watch", "activity start fruit 5d");
        Play.Jump(JumpType.Union).ExpectChat().Seconds(2);
        for (int kind = 1; kind <= 3; kind++) Server($"union-ask fruit {kind}");
        string[] Asked() => [.. MyChatMgr.Instance.GetRoomMsgs(MyChatMgr.RoomType.Union).Where(line => line.extralInfo is not null).Select(line => line.msg)];
        Play.Until(() => Asked().Length == 3, () => "the requests have not come").ExpectText("Chat/List", Asked()[^1]);
        Assert.Equal(3, Asked().Distinct().Count());
    }

    [Fact]
    public void A_press_that_meets_a_request_which_has_only_just_come_gives_nothing_away()
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "union-join member Gull Watch", "activity start pic 5d", "stock piece 2 2 2 2 2");
        Play.Jump(JumpType.Union).ExpectChat().Seconds(2);
        for (int piece = 1; piece <= 4; piece++) Server($"union-ask piece {piece}");
        Play.Seconds(2);
        Vector2 give = NodeSearch.Matches("Chat/List/Bubble/Give").MinBy(static button => button.ScreenCenter.Y)!.ScreenCenter;
        Server("union-ask piece 5");
        Play.Seconds(0.25).ClickAt(give.X, give.Y).Seconds(1);
        Assert.Empty(Given());
        Play.ClickAt(give.X, give.Y).Seconds(1);
        Assert.Equal([5], Given());

        static int[] Given() =>
        [
            .. MyChatMgr.Instance.GetRoomMsgs(MyChatMgr.RoomType.Union).Select(static line => line.extralInfo).OfType<UnionDotationExtraMsg>()
                .Where(static ask => ask.hasReceive).Select(static ask => ask.PropData.SubKey),
        ];
    }

    [Fact]
    public void Every_gift_is_shown_once_however_often_the_record_is_read()
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "union-join member Gull Watch", "activity start pic 5d");
        Receive(3);
        Receive(4);
        Play.Jump(JumpType.Union).ExpectWindow(WinID.UIUnionReceiveDotation).Seconds(1);
        Assert.Equal("3", TextAt("UIUnionReceiveDotation/SubKey"));
        UnionManager.Instance.InitSendInfo();
        Play.Seconds(1).Click("UISmallWin/LargeBtn").Seconds(0.5);
        Assert.Equal("4", TextAt("UIUnionReceiveDotation/SubKey"));
        Play.Click("UISmallWin/LargeBtn").Seconds(1);
        Assert.False(UIManager.Instance.IsWinOpened(WinID.UIUnionReceiveDotation));
        Receive(5);
        Play.ExpectWindow(WinID.UIUnionReceiveDotation).Click("UISmallWin/LargeBtn").Click("NavWheel").ExpectPage("Wheel");

        // The server tells of it once, and the player has not looked before the login ended.
        Server("next-day");
        Receive(6);
        Play.LogOut().SignIn().ExpectView("Wheel").Jump(JumpType.Union).ExpectWindow(WinID.UIUnionReceiveDotation).Seconds(1);
        Assert.Equal("6", TextAt("UIUnionReceiveDotation/SubKey"));

        void Receive(int piece)
        {
            UnionRequest.RequestDotation("piece", piece, (_, _) => { });
            Play.Seconds(1);
            Server("union-give");
            UnionManager.Instance.InitSendInfo();
            Play.Seconds(1);
        }
    }

    [Fact]
    public void A_mates_gift_is_told_of_at_once_after_a_line_in_the_chat_and_not_in_the_middle_of_one()
    {
        SignIn("island 5 3 3 3 3 3", "unlock all", "union-join member Gull Watch", "activity start fruit 5d");
        Play.Jump(JumpType.Union).ExpectChat().Seconds(2);
        UnionRequest.RequestDotation("fruit", 3, (_, _) => { });
        Play.Write("Good evening").Type("Has any");
        Server("union-give");
        Play.Seconds(3).ExpectNo("UI_Inform", 0).Key(Key.Enter).Expect("UI_Inform");
        Assert.NotNull(InputField.Focused);
        Play.Notice("Coconut");
    }

    [Fact]
    public void Only_as_many_can_be_bought_as_are_left_and_paid_for()
    {
        SignIn("unlock all", "union-join member Gull Watch", "union-contribute 250");
        var good = UnionStorePropertyProxy.Instance.CreateUnionStorePropety(Json(
            "{'goodID':222, 'id':4, 'goodName':'guardCardBox', 'contribution':100, 'limit':5, 'exchanged':2, 'rewardList':[{'type':'guardCardBox', 'num':1, 'param':2}]}"));
        Assert.Equal("guardCardBox2", good.GoodName);
        List<object?> answers = [];
        Play.Open(WinID.UIUnionExchangePropPanel, good, answers.Add).Seconds(1);
        foreach ((string button, string count) in ((string, string)[])[("Less", "1"), ("More", "2"), ("More", "3"), ("More", "3")])
        {
            Play.Click($"Count/{button}").Seconds(0.3);
            Assert.Equal(count, TextAt("UIUnionExchangePropPanel/Count/Label"));
        }

        Play.Click("UISmallWin/LargeBtn").Seconds(0.3);
        Assert.Equal((0, Language.GetText("ui.unionStore.contri.notEnough")), (answers.Count, TopTip.Pending.Last().message));
        Play.Click("Count/Less").Click("UISmallWin/LargeBtn").Seconds(1);
        Play.Open(WinID.UIUnionExchangePropPanel, good, answers.Add).Seconds(1).Click("UISmallWin/Close").Seconds(1);
        Assert.Equal([2, null], answers);
    }

    [Theory]
    [InlineData(100, 30, "110 120 130")]
    [InlineData(100, 2, "100 100 100 102")]
    public void Medals_count_up_in_three_steps(int start, int gain, string shown)
    {
        SignIn("unlock all", "union-join member Gull Watch");
        var counter = Archives.Find<Template>("Union/Store/Contribution")!.Instantiate<UIUnionSelfContribution>();
        Text number = counter.Node.Require<Text>("Rank/Number");
        List<string> seen = [];
        IEnumerator steps = counter.PlayChangeNumAni(start, gain);
        while (steps.MoveNext()) seen.Add(number.Value);
        seen.Add(number.Value);
        Assert.Equal((shown, false), (string.Join(' ', seen), number.Node.Require<Animator>().Enabled));
    }

    [Fact]
    public void A_chat_group_is_bound_reminded_of_once_a_day_and_forgotten_when_the_login_ends()
    {
        SignIn("unlock all", "union-join chief Gull Watch");
        UnionGroupMgr group = UnionGroupMgr.Instance;
        Assert.Equal(50L, group.GroupData.GetBindGroupRewardNum());
        Assert.True(group.CanRemind());
        Assert.False(group.CanRemind());
        group.GroupData.ParseBindGroupData(Json("{'canBind':1, 'firstBind':1, 'groupNum':'', 'startToBind':0}"));
        Assert.True(group.GroupData.CanBind);
        Assert.True(group.GroupData.FirstBind);
        Assert.False(group.GroupData.StartToBind);

        Assert.Equal("UnionGroup.skip.unBind", TipOf(() => group.JoinGroupFromChat(new UnionGroupExtra(Json("{'groupId':''}")))));
        Assert.Equal("UnionGroup.Bind.descSucc", TipOf(() => group.BindRequest("g1", null)));
        Assert.Equal("", TipOf(() => group.JoinGroupFromChat(new UnionGroupExtra(Json("{'groupId':'g1'}")))));
        bool? answer = null;
        group.ShowConfirmUnBindUI(yes => answer = yes);
        Play.Seconds(1).Click("UIConfirmOption/LeftBtn").Seconds(1);
        Assert.Equal((false, "g1"), (answer, group.GroupData.GroupId));
        Assert.Equal("UnionGroup.unBind.descSucc", TipOf(() => group.UnBindRequest(null)));
        Assert.Equal("UnionGroup.Bind.descSucc", TipOf(() => group.BindRequest("g2", null)));
        LoginEnd.Raise();
        Assert.Equal("", UnionGroupMgr.Instance.GroupData.GroupId);

        var dinner = new UnionFoodRewrad();
        dinner.SetData(Json("{'reward':{'aftEnergy':2, 'seasoning':5}}"));
        Assert.Equal(2, dinner.AftEnergy);
        Assert.Equal(0, dinner.GoodMood);
        Assert.Equal(5, dinner.Seasoning);

        string TipOf(Action act)
        {
            Play.Seconds(4);
            act();
            Play.Seconds(0.5);
            string text = TopTip.Pending.LastOrDefault()?.message ?? "";
            string[] keys = ["UnionGroup.skip.unBind", "UnionGroup.Bind.descSucc", "UnionGroup.unBind.descSucc"];
            return keys.FirstOrDefault(key => Language.GetText(key) == text, text);
        }
    }

    private static (bool IsGrey, bool IsLocked) Look(string row, ChatMsg message, out Node node)
    {
        node = Archives.Find<Template>($"Chat/Rows/{row}")!.Instantiate(UIManager.Instance.GetWinInstance(WinID.UnionMainPanel)!.Node);
        node.Require<IChatExtraInfo>().SetExtraInfo(message, MyChatMgr.RoomType.Union);
        var give = node.Require<Button>("Bubble/Give");
        return (give.Node.Require<Image>().Grey, !give.Interactable);
    }

    private (string Tip, bool IsGrey, bool IsLocked) Press(string row, ChatMsg message)
    {
        (bool isGrey, bool isLocked) = Look(row, message, out Node node);
        Play.Until(static () => TopTip.Pending.Count == 0, static () => "the last answer still shows");
        node.Require<Button>("Bubble/Give").Click();
        Play.Seconds(0.1);
        node.Destroy();
        return (TopTip.Pending.LastOrDefault()?.message ?? "", isGrey, isLocked);
    }
}
