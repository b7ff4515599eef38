using pb;
using Tidewarden.Wire;
using static pb.UnionCompetitionFSyncActionType;
using static Tidewarden.UnitTests.SimulationTests;

namespace Tidewarden.UnitTests;

/// <summary>Frames in any order, with gaps, and what their execution tells.</summary>
public sealed class FrameSyncTests : WorldTest
{
    private readonly FSyncManager _frames = new();
    private readonly UnionCompetitionFrameSync _executor = new();

    public FrameSyncTests() => Finish(_executor.Initialize(_frames, null, new UnionCompetitionModelMap(Course("...", "FFF", "...")), null));

    private string Missing => string.Join(' ', _frames.GetMissingFrameIndexList().Select(segment => $"{segment.Start}-{segment.End}"));

    [Fact]
    public void Frames_are_executed_in_their_order_whatever_that_of_their_coming() =>
        Assert.Equal([0u, 1, 3, 3, 5], ((uint[])[3, 1, 2, 5, 4]).Select(index => Receive(index)));

    /// <summary>Important frames as index:number; number 10, at frame 100, is the last before a gap.</summary>
    [Theory]
    [InlineData("105:12 106:13 110:16", 100, "11-12")]
    [InlineData("105:12 106:13 110:16 103:11", 106, "14-16")]
    [InlineData("175:0", 100, "")]
    [InlineData("176:0", 100, "11-0")]
    [InlineData("176:14", 100, "11-14 14-0")]
    [InlineData("104:13 101:11 108:0", 101, "12-13")]
    [InlineData("1048576:11 101:1048576", 100, "")]
    [InlineData("1048575:0", 100, "11-0")]
    public void Only_missing_important_frames_are_asked_for(string received, uint executed, string segments)
    {
        for (uint number = 1; number <= 10; number++) Receive(number * 10, number);
        foreach (uint[] frame in received.Split(' ').Select(text => Array.ConvertAll(text.Split(':'), uint.Parse)))
            Receive(frame[0], frame[1]);

        Assert.Equal((executed, segments), (_executor.CalculatedMaxFrameIndex, Missing));
    }

    [Theory]
    [InlineData(1, 40)]
    [InlineData(2, 1)]
    [InlineData(500, 1)]
    public void Lost_frames_count_as_empty_when_the_server_has_had_no_action_since(uint maxImpFrameIndex, uint executed)
    {
        Receive(1, 1);
        _frames.OnFrameSyncMsgReceived(
            new FSyncFrameNotify { FrameList = { new FSyncFrame { FrameIndex = 40 } }, MaxFrameIndex = 40, MaxImpFrameIndex = maxImpFrameIndex });
        _executor.CalcFrameAuto();

        Assert.Equal((executed, 40u), (_executor.CalculatedMaxFrameIndex, _frames.GetMaxReceivedFrameIndex()));
    }

    [Fact]
    public void A_frame_tells_of_its_actions_first_and_nothing_follows_the_finish()
    {
        List<string> told = [];
        _executor.AddTeamMemberOperationResultMonitor(7);
        _executor.OnMemberOperationResultChanged += (team, results) => told.Add($"{team} {string.Concat(results)}");
        _executor.OnTeamReachFinishLine += (team, frame) => told.Add($"{team} crosses in {frame}");
        _executor.OnCompetitionFinish += () => told.Add("finish");

        // The line is five units away: 31.6 frames at the lowest speed.
        Receive(1, 1, Act(FrameActionTypeTeamJoin), Act(FrameActionTypeTeamJoin, team: 8), Act(FrameActionTypeMemberOperationCorrect, uid: 1));
        Receive(2, 2, Act(FrameActionTypeCaptainCommandSpeedUp));
        Receive(3, 3, Act(FrameActionTypeMemberOperationCorrect, uid: 2));
        Receive(34, 4, Act(FrameActionTypeMemberOperationWrong, uid: 3),
            Act(FrameActionTypeCaptainCommandSpeedUp, team: 8), Act(FrameActionTypeMemberOperationCorrect, team: 8));
        Receive(35, 5, Act(FrameActionTypeCompetitionFinish));

        Assert.Equal(35u, Receive(36, 6, Act(FrameActionTypeCompetitionFinish)));
        Assert.Equal(["7 [1, True]", "7 ", "7 [2, True]", "7 [2, True][3, False]", "7 crosses in 34", "finish"], told);
        Assert.Equal((0, (5L << 20) + 66 * 2516), (_executor.GetTeamRuntime(8)!.Speed, _executor.GetTeamRuntime(8)!.y));
    }

    private uint Receive(uint index, uint number = 0, params FSyncAction[] actions)
    {
        var frame = new FSyncFrame { FrameIndex = index, ImpFrameIndex = number, ActionList = { actions } };
        _frames.OnFrameSyncMsgReceived(new FSyncFrameNotify { FrameList = { frame } });
        _executor.CalcFrameAuto();
        return _executor.CalculatedMaxFrameIndex;
    }
}
