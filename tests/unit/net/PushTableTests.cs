using Google.Protobuf;
using Tidewarden.Play;
using Tidewarden.Server;

namespace Tidewarden.UnitTests;

public sealed class PushTableTests : SignedInTest
{
    private const string BuiltIsland = "island 1 3";
    private const string Planet = "'id':1, 'planet':{'cur_planet':1, 'star':9, 'building':[{'lv':2,'hp':0.5}]}";

    private static readonly (string Message, string Events)[] EventsOfPushes =
    [
        ("'hb'", ""),
        ("'LoginSucc'", ""),
        ($"'UserAttack', 'result':'damage', {Planet}", "SelfBeAttacked MiniShieldBeAttacked OnlineLoss"),
        ($"'UserAttack', 'result':'damage', 'dfType':1, {Planet}", "SelfBeAttacked ShieldAttacked MiniShieldBeAttacked OnlineLoss"), // an eel's
        ($"'UserAttack', 'result':'destroy', {Planet}", "SelfBeAttacked MiniShieldBeAttacked OnlineLoss"),
        ($"'UserAttack', 'result':'defense', 'dfType':1, {Planet}", "SelfBeAttacked ShieldAttacked OnlineLoss"),
        ("'UserAttack', 'result':'defense', 'dfType':3", "ShieldAttacked MiniShieldBeAttacked OnlineLoss"),
        ("'UserAttack', 'result':'other', 'planet':{'cur_planet':7}", "OnlineLoss"),
        ("'UserSteal'", "OnlineLoss"),
        ("'BeenWanted'", "OnlineLoss"),
        ("'NewMessage', 'userMsgType':104", "UpdateNoticeNum"),
        ("'Feedback'", "UpdateNoticeNum"),
        ("'Feedback'", ""),
        ("'Architecture', 'message':{'cur_planet':1, 'building':[{'lv':3,'hp':1},{'lv':1,'hp':1}]}", "RecoverBuilding RecoverBuilding"),
        ("'Architecture', 'message':{'cur_planet':1, 'building':[{'lv':3,'hp':1},{'lv':1,'hp':1}]}", ""),
        ("'Architecture', 'message':{'cur_planet':2, 'building':[{'lv':5,'hp':1}]}", ""),
        ("'AddFriend'", "OnPushFriendEvent"),
        ("'slingshot', 'type':'receive', 'pic':{'1':1}", "VadedIvorUpdateProp RefreshActivityNotice RefreshVadedIvorMsgRedPoint"),
        ("'slingshotChange', 'type':200", "VadedIvorUpdateProp"),
        ("'slingshotChange', 'type':1", "VadedIvorUpdateProp RefreshActivityNotice RefreshVadedIvorMsgRedPoint"),
        ("'slingshotChange', 'type':0", "RefreshActivityNotice RefreshVadedIvorMsgRedPoint"),
        ("'dungeon', 'type':'over'", "RefreshActivityNotice"),
        ("'earningOnline'", "RefreshActivityNotice"),
        ("'earningOnlineChange', 'id':1", ""), // no application of the player's
        ("'family', 'type':'BegJoin'", ""),
        ("'fyDinner', 'canReward':true", "UnionRed RefreshActivityNotice UnionCanReward"),
    ];

    [Fact]
    public void Each_message_raises_its_events_in_order()
    {
        SignIn(BuiltIsland);
        string[] watched = [.. EventsOfPushes.SelectMany(row => row.Events.Split(' '))];
        foreach ((string message, string events) in EventsOfPushes)
        {
            Play.Events.Clear();
            Push($"{{'msgType':{message}}}");

            // The dots follow coins and events too, so only the messages that are about a dot are held to it.
            if (!message.StartsWith("'NewMessage'") && message != "'Feedback'")
                Play.Events.RemoveAll(name => name == EventNames.UpdateNoticeNum);
            Assert.Equal((message, events), (message, string.Join(' ', Play.Events.Where(watched.Contains))));
            Play.Frames(1);
        }
    }

    [Fact]
    public void The_server_can_send_all_that_the_client_takes()
    {
        SignIn();
        string[] sent = [.. Server("send list").Split('\n').Select(line => line.Split(' ')[0]).Distinct()];
        IEnumerable<string> taken = TypeScan.MarkedStaticMethods<PushAttribute>()
            .Where(row => row.Method.Module == typeof(WebSocketClient).Module).Select(row => row.Mark.MsgType);

        Assert.Equal(sent.Order(), taken.Union(["hb", "LoginSucc"]).Order());
    }

    [Fact]
    public void Attacks_and_raids_change_what_the_player_has()
    {
        SignIn(BuiltIsland);
        Push("{'msgType':'UserSteal', 'totalMoney':5000000500, 'stealMoney':120}");
        Push($"{{'msgType':'UserAttack', 'result':'damage', {Planet}}}");
        Push("{'msgType':'UserAttack', 'result':'defense', 'shield':2, 'planet':{'cur_planet':7, 'star':1, 'building':[{'lv':5}]}}");
        Assert.Equal(5000000380, Global.userData.Money.Value);
        Assert.Equal(9, Global.userData.Star.Value);
        Assert.Equal(2, Global.islandData.buildingDataList[0].level);
        Assert.Equal(2, Global.islandData.shield);

        string pet = Convert.ToBase64String(new pb.PetItem { Id = 3, UpgradeInfo = new() { AwardStars = 4 } }.ToByteArray());
        Push($"{{'msgType':'UserAttack', 'pet':[{{'petItem':'{pet}'}}]}}");

        // What the pet has learnt comes after the notices.
        Play.Until(() => !UIInform.HideLast() && UIManager.Instance.IsWinOpened(WinID.UIPetGainExp), () => "no window");
    }

    [Fact]
    public void Messages_are_counted_by_kind_and_light_the_dot_of_the_menu()
    {
        SignIn();
        FriendSendEnergyMgr.Instance.panelOpened = true; // else the day's gift lights the dot
        List<bool> dots = [];
        new Listeners().On<bool>(EventNames.UpdateMenuNotice, dots.Add);
        foreach (int kind in (int[])[104, 800, 800, 5]) Push($"{{'msgType':'NewMessage', 'userMsgType':{kind}}}");
        Assert.Equal([false, true, true, true], dots);

        ShowActivities("callBack");
        Push("{'msgType':'NewMessage', 'userMsgType':104}");
        Assert.Equal((2, 2), (MessageCenterMgr.Instance.canHandleMailCount, MessageCenterMgr.Instance.systemRewardCount));
    }

    [Fact]
    public void Swaps_count_only_pieces_and_charms_that_exist()
    {
        SignIn("island 5 3 3 3 3 3", "activity start pic 5d");
        Play.Until(() => UIPuzzle.Data is { IsDataBack: true }, () => "the pieces have not been listed");
        PuzzleData puzzle = UIPuzzle.Data!;
        VadedIvorData charms = VadedIvorContext.Instance.Data;
        charms.selfProps = new int[3];
        charms.friendSendProps = new int[3];
        foreach ((int result, int id, int expId) in ((int, int, int)[])[(200, 1, 2), (200, 10, 2), (1, 1, 3), (1, 11, 2), (1, 1, 0), (0, 1, 2)])
            foreach (string msgType in (string[])["picChange", "slingshotChange"])
                Push($"{{'msgType':'{msgType}', 'type':{result}, 'id':{id}, 'expId':{expId}}}");
        Push("{'msgType':'Action', 'type':'pic', 'picId':3}");
        Push("{'msgType':'Action', 'type':'pic', 'picId':10}");

        Assert.Equal([[1, 0, 2], [0, 0, 2], [1, 1, 1], [0, 1, 1]],
            (int[][])[[.. puzzle.TotalPuzzleList[..3]], [.. puzzle.friendSentPuzzleList[..3]], charms.selfProps, charms.friendSendProps]);
        Assert.True(puzzle.IsMarked(PuzzleData.RedPointType.tradePiece) && charms.redPointMarkDic[VadedIvorData.TradeRedPoint]);
    }

    [Fact]
    public void Each_union_score_is_set_two_seconds_after_it_came()
    {
        SignIn();
        UnionTargetMgr.Instance.SetStages(new pb.FamilyTreeRewardConfigAry { Ary = { new pb.FamilyTreeRewardConfig { Stage = 1, Score = 100 } } });
        Push("{'msgType':'familyTreeScore', 'message':10}");
        Play.Seconds(1);
        Push("{'msgType':'familyTreeScore', 'message':20}");
        List<int> scores = [];
        foreach (double seconds in (double[])[0.8, 0.4, 1])
        {
            Play.Seconds(seconds);
            scores.Add(UnionTargetMgr.Instance.Score);
        }

        Assert.Equal([0, 10, 20], scores);
    }

    [Fact]
    public void A_video_offer_waits_in_the_queue_once_unless_it_is_put_aside()
    {
        SignIn("island 3 0 0 0 0 0");
        Play.Until(() => SceneSubsidyMgr.Instance.IsTriggerAble("worldChat"), () => "no film has been loaded");
        Play.Open(WinID.UINoticeBoard);
        Push("{'msgType':'adsTopic', 'data':{'scenes':[{'name':'worldChat'}, {'name':'worldChat'}, {'name':'steal'}, {'name':'unknown'}]}}");
        bool Waits(string scene) => TaskManager.Instance.IsTaskInvoke("SubsidyScene_" + scene);
        Assert.True(Waits("worldChat"));
        Assert.False(Waits("steal"));
        Assert.False(Waits("unknown"));
        Play.Close(WinID.UINoticeBoard).Click("UIConfirmAdvertising/Close").Until(() => !Waits("worldChat"), () => "the offer still waits");
    }

    [Fact]
    public void A_pushed_reward_tells_its_feature_when_it_has_been_collected()
    {
        SignIn("island 4 1 1 1 1 1", "guides-seen all", "activity start wishTree");
        Play.Until(() => WishTreeMgr.Instance.Data?.buttonConfigList.Count > 0, () => "the wish tree has not said what a wish takes");
        WishTreeMgr.Instance.HasCheckRedPoint = true;
        Play.Send("wheelCard").ExpectWindow(WinID.UIGainPushReward);
        Assert.True(WishTreeMgr.Instance.HasCheckRedPoint);
        Play.Click("UIGainPushReward/Get").Until(() => !WishTreeMgr.Instance.HasCheckRedPoint, () => "the wish tree was not told");
    }

    [Fact]
    public void A_broadcast_fills_the_places_that_it_has_parameters_for()
    {
        SignIn();
        Push("{'msgType':'ServerMsg', 'type':'broadcast', 'message':{'id':1002, 'param':{'language.island':'UI.Speaker.Title'}}}");
        Play.ExpectText("Horn", "{name}</color> has set foot on Loudspeakers!");
        Push("{'msgType':'ServerMsg', 'type':'broadcast', 'message':{'id':77}}");
        Assert.Contains("messageContent = null", Assert.Throws<PlayFailure>(Play.FailOnErrors).Message);
    }

    [Fact]
    public void A_parameter_that_fails_is_logged_and_leaves_its_place_empty()
    {
        SignIn();
        Push("{'msgType':'ServerMsg', 'type':'broadcast', 'message':{'id':1002, 'param':{'language.island':'No.such.key'}}}");
        Assert.Contains("language.island failed", Assert.Throws<PlayFailure>(Play.FailOnErrors).Message);
        Play.ExpectText("Horn", "has set foot on !");
    }

    [Theory]
    [InlineData("no base64!")]
    [InlineData("/w==")]
    public void An_unreadable_pet_does_not_cost_the_attack_its_banner(string petItem)
    {
        SignIn(BuiltIsland);
        Push($"{{'msgType':'UserAttack', 'result':'damage', {Planet}, 'pet':[{{'petItem':'{petItem}'}}]}}");
        Play.AllowError("petItem cannot be read").Expect("UI_Inform");
    }

    [Fact]
    public void The_socket_ends_with_its_login_and_the_next_login_has_its_own()
    {
        SignIn();
        WebSocketClient first = WebSocketClient.Current!;
        Play.Send("ReLogin").Expect("UISmallWin/LargeBtn").Seconds(1).Key(Key.Escape).ExpectEvent(EventNames.Logout).Seconds(25);
        Assert.False(first.IsOpen);
        Play.SignIn().Send("BeenWanted").Notice("wanted list");
    }

    [Fact]
    public void Whoever_signs_in_elsewhere_while_the_line_is_broken_is_told_once_when_it_is_back()
    {
        SignIn();
        Play.AllowError("ErrorCode:100001"); // what the game asks for meanwhile is refused
        Server("hang-up");
        Game game = Play.Server.Game;
        game.Transact(() => game.Get<Sessions>().Begin(Global.userData.uid));
        Play.Expect("UISmallWin/LargeBtn", 60);
        int line = WebSocketClient.Current!.ConnectionID;
        Play.Seconds(60);
        Assert.Equal(line, WebSocketClient.Current.ConnectionID); // each new one would tell it again
        Play.Click("UISmallWin/LargeBtn").Expect("LoginButtons/GuestButton");
    }
}
