using System.Text.Json.Nodes;
using pb;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>The client's side of bingo, recall and crew.</summary>
public sealed class ReferralTests : SignedInTest
{
    private static BingoInviteMgr Bingo => BingoInviteMgr.Instance;

    [Theory]
    [InlineData(0, 0, -1, -1.5)]
    [InlineData(1, 1 / 3.0, -2 / 3.0, -1.25)]
    [InlineData(4, 1, 1 / 3.0, -0.5)]
    [InlineData(8, 1, 1, 0.5)]
    [InlineData(12, 1, 1, 1)]
    public void A_stages_segment_counts_from_the_stage_before(int returned, double first, double second, double third)
    {
        RecallStageInfo[] stages = [new(3, new()), new(6, new()), new(10, new())];
        double[] shown = [.. Enumerable.Range(0, 3).Select(stage => (double)TaskCenterContentRecall.GetProgress(stages, stage, returned))];
        Assert.Equal([first, second, third], shown, (expected, actual) => Math.Abs(expected - actual) < 1e-5);
    }

    [Fact]
    public void Balls_of_one_number_are_added_up_and_shared_balls_are_taken_once()
    {
        SignIn();
        var data = new BingoInviteData();
        data.ParseData(new BingoInfoRsp
        {
            Digits = { Ball(1, 11, 0), Ball(2, 12, 1), Ball(3, 13, 0) },
            Rewards = { Prize(4, 1, 2), Prize(5, 2, 1), Prize(6, 3), Prize(7) },
            Map = { 1, 2, 3, 4, 5, 6, 7 }, Invites = { 21, 22, 23 },
        });
        Assert.Equal([7], data.GetCanRewardDataList().Select(prize => prize.Id));

        data.SetInviteRewardDataDict([Brought(21, (11, 1), (12, 1)), Brought(22, (11, 1), (99, 1))]);
        Assert.Equal(["1 2 True", "2 2 False"], data.needUpdataBallDataList.Select(ball => $"{ball.Id} {ball.BallData.Count} {ball.NewBall}"));
        Assert.Equal(1, data.GetBingoInviteRewardDataById(21)!.Rewards.Reward[0].Num);
        Assert.Equal([1, 2], data.GetRewardAllBallIdList());
        data.ResetRewardedData();
        Assert.Equal([23], data.inviteFriIdList);

        data.UpdataDataAfterReward(4, new CommonRewardData());
        data.UpdataDataAfterReward(5, new CommonRewardData());
        Assert.Equal("0 0 0 0 0 1", string.Join(' ',
            data.ballDataDict.Values.Select(ball => ball.Count).Concat(((int[])[4, 5, 7]).Select(id => data.prizeDataDict[id].RewardStatus))));
    }

    [Fact]
    public void The_boards_clips_bring_the_counter_and_the_input_back()
    {
        Server("activity start bingoInvite 2m");
        Server("island 3 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree();
        Server("somebody-joins 3");
        Play.Seconds(1).Jump(JumpType.BingoInvite).Click("UI_BingoInviteGuidePanel/InviteBtn").Claim().Claim().Claim();
        Play.Until(() => Bingo.AniPlayingCount > 0, () => "nothing plays");
        Play.Until(() => Bingo.AniPlayingCount < 1 && GameStateMgr.Instance.InputEnabled, () => $"{Bingo.AniPlayingCount} animations go on", 12);
        Assert.False(Bingo.HasInviteRewardToReward());

        // News of a friend whose balls have been collected already.
        WebSocketClient.Dispatch(new JsonObject { ["msgType"] = "Action", ["type"] = "bingoInvite", ["fuid"] = 21 });
        Play.Seconds(2).ExpectInput();
        Assert.False(Bingo.HasInviteRewardToReward());

        // The event ends while the board is open.
        Play.ExpectText("TopTip", "Time's up!", 125).ExpectNo("UI_BingoInviteMainPanel").ExpectInput();
    }

    [Fact]
    public void Friends_who_join_while_others_balls_are_claimed_wait_until_the_board_is_at_rest()
    {
        Server("activity start bingoInvite");
        Server("island 3 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree();
        Server("somebody-joins 5");
        Play.Seconds(1).Jump(JumpType.BingoInvite).Click("UI_BingoInviteGuidePanel/InviteBtn").Claim().Claim();
        Server("somebody-joins 3");
        for (int friend = 2; friend < 8; friend++) Play.Claim();
        Play.Seconds(1).Until(() => Bingo.AniPlayingCount < 1 && GameStateMgr.Instance.InputEnabled,
            () => $"{Bingo.AniPlayingCount} animations go on", 12);
    }

    [Fact]
    public void Balls_that_the_board_shows_before_they_are_claimed_do_not_keep_it_waiting()
    {
        Server("activity start bingoInvite");
        Server("island 3 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree();
        Server("somebody-joins");
        Play.Seconds(1).Jump(JumpType.BingoInvite).Click("UI_BingoInviteGuidePanel/InviteBtn").Expect("BtnConfirm");
        EventCenter.Invoke(EventNames.BingoInviteUpdataBoard);
        Play.Claim().Seconds(1).Until(() => Bingo.AniPlayingCount < 1 && GameStateMgr.Instance.InputEnabled,
            () => $"{Bingo.AniPlayingCount} animations go on", 12);
    }

    [Fact]
    public void A_bingo_prize_is_shown_when_the_board_closes_right_after_the_claim()
    {
        Server("activity start bingoInvite");
        Server("island 3 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree();
        Server("somebody-joins");
        Play.Seconds(1).Jump(JumpType.BingoInvite).Click("UI_BingoInviteGuidePanel/InviteBtn").Claim();
        Play.Until(() => Bingo.AniPlayingCount < 1 && NodeSearch.Find("Board/PrizeItem/Active") is not null, () => "no prize can be claimed", 12);
        Play.ExpectInput();
        Server("delay 1 1s watchGo/bingo/reward");
        Vector2 prize = NodeSearch.Find("Board/PrizeItem/Active")!.ScreenCenter;
        Play.ClickAt(prize.X, prize.Y).Seconds(0.3).Close(WinID.UIBingoInviteMainPanel).Claim().ExpectCounters();
    }

    [Fact]
    public void A_friend_who_joins_while_the_steps_load_is_among_them_and_a_claimed_step_leaves_the_badge()
    {
        Server("activity start mission");
        Server("activity start invite");
        Server("island 3 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree().ExpectOnline();
        Server("delay 1 2s action/detail");
        Play.Jump(JumpType.TaskPanel).Seconds(0.5);
        Server("somebody-joins 1");
        Play.Expect("UITaskCenter/Get").ExpectWaiting(2, 0).Click("UITaskCenter/Get").Claim().ExpectWaiting(1, 0);
        Assert.Equal(1, InviteMgr.Instance.GetInviteSuccessNum());
        Server("somebody-joins 1");
        Play.Seconds(2).Expect("UITaskCenter/Get");
        Assert.Equal([true, false], InviteMgr.Instance.inviteStepList.Take(2).Select(step => step.hasGetReward));
    }

    [Fact]
    public void The_entrance_of_invitations_has_a_dot_only_while_something_waits_behind_it()
    {
        const string dot = "mission/RedPoint";
        foreach (string id in (string[])["mission", "invite", "callBack"]) Server($"activity start {id}");
        Play.SignIn().ExpectWheelFree().LogOut();
        Server("delay 1 2s callBackAction/"); // the entrance is there before the list of lapsed friends
        Play.SignIn().ExpectWheelFree().Expect("mission").ExpectNo(dot, 3).LogOut();

        Play.SignInAccount("Ada").ExpectWheelFree();
        foreach (JumpType tab in (JumpType[])[JumpType.TaskPanel, JumpType.CallBack])
            Play.Jump(tab).Seconds(1).Close(WinID.UITaskCenter);
        Play.ExpectNo(dot, 1);
        Server("somebody-joins");
        Play.Expect(dot, 3);
    }

    [Fact]
    public void Claimed_invitations_are_still_counted_when_the_next_five_steps_come()
    {
        Server("activity start mission");
        Server("activity start invite");
        Server("island 3 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree();
        Server("somebody-joins 5");
        Play.Seconds(1);
        for (int claimed = 1; claimed <= 5; claimed++)
        {
            Play.Jump(JumpType.TaskPanel).Click($"InnerList/{claimed - 1}/Get").Claim().Close(WinID.UITaskCenter);
            Assert.Equal(claimed, InviteMgr.Instance.GetInviteSuccessNum());
        }
    }

    [Fact]
    public void The_crews_guide_gives_up_when_another_window_opens_over_its_target()
    {
        Server("activity start bingoInvite");
        Server("activity start recruitment");
        Server("island 4 1 1 1 1 1");
        Play.SignInAccount("Ada").ExpectWheelFree().Jump(JumpType.Recruitment).ReadDialog("crew").Expect(GuideSteps.Finger);
        Play.Jump(JumpType.BingoInvite).ExpectWindow(WinID.UIBingoInviteGuidePanel).Seconds(4);
        Assert.False(GuideMgr.Instance.IsGuideing);
        Play.Key(Key.Escape).Seconds(1).Key(Key.Escape).ExpectWheelFree();
    }

    private static BingoDetailDigit Ball(uint id, uint digit, uint count) => new() { Id = id, Digit = digit, Num = count };

    private static BingoDetailReward Prize(uint id, params uint[] balls) => new() { Id = id, Digits = { balls }, Reward = new() };

    private static BingoInviteReward Brought(uint uid, params (int Digit, int Count)[] balls)
    {
        var items = balls.Select(ball => new CommonRewardItem { Type = "bingoDigit", Param = ball.Digit, Num = ball.Count });
        return new BingoInviteReward { Uid = uid, Reward = new() { Reward = { items } } };
    }
}
