using Google.Protobuf;
using pb;
using Tidewarden.Wire;
using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.EnumUnionCompetitionRoundType;

namespace Tidewarden.UnitTests;

/// <summary>The model against a scripted server, for what the real one never does.</summary>
public sealed class RaceModelTests : WindowTest
{
    private const uint Me = 7;

    private readonly ScriptedTransport _network = new(_ => new WebAnswer(200));
    private readonly List<string> _told = [];
    private readonly UnionCompetitionModel _model;
    private readonly UnionCompetitionEnterRsp _entry = new()
    {
        Ret = 0,
        ArenaInfo = new() { Teams = { TeamOf(11, captain: 1), TeamOf(12, captain: 2, Me, 3) }, MyTeamIndex = 1 },
        RoundProcessInfo = Round(CompetitionRoundTypeSemiFinal, CompetitionRoundScheduleTypeRunning),
        ServerMilli = 1_000_000,
    };

    private int _pingCode;

    public RaceModelTests()
    {
        Web.Transport = _network;
        Global.userData.uid = (int)Me;
        Global.IsEnableSymCrypt = false;
        UseTable(UnionCompetitionModelMap.ConfKey, new UnionCompetitionMapConfigAry { Ary = { SimulationTests.Course("...", "FFF", "...") } });
        _model = new UnionCompetitionModel("10.0.0.9", 3301, "10.0.0.9", 3302);
        EventCenter.Raised += Note;
    }

    private ScriptedPlainSocket Tcp => _network.PlainSockets.Last(socket => socket.Local is null);

    public override void Dispose()
    {
        EventCenter.Raised -= Note;
        base.Dispose();
    }

    [Fact]
    public void Without_a_server_both_reasons_are_given_and_both_channels_closed()
    {
        _network.RefusesSockets = true;
        string reason = "";
        Finish(_model.Connect((_, text) => reason = text), mostSeconds: 34);

        Assert.Equal(("#Udp ping has no rsp, reach max times#Tcp connect failed", 6), (reason, TakeErrors().Length));
        Assert.All(_network.PlainSockets, socket => Assert.True(socket.IsDisposed));
    }

    [Theory]
    [InlineData("nothing", null)]
    [InlineData("refused", "ErrorCode:144002")]
    [InlineData("login refused", "ErrorCode:144016")]
    [InlineData("speeds", "ServerConfigIncorrect")]
    [InlineData("no row", "no row")]
    [InlineData("no Base64", "cannot be read")]
    [InlineData("no cells", "not in open water")]
    public void Only_a_sound_entry_is_reported(string fault, string? error)
    {
        UnionCompetitionMapConfig map = SimulationTests.Course("...", "FFF");
        map.MapData = fault == "no Base64" ? "?" : map.MapData;
        map.CellLength = fault == "no cells" ? 0 : map.CellLength;
        UseTable(UnionCompetitionModelMap.ConfKey, fault == "no row" ? new UnionCompetitionMapConfigAry() : new() { Ary = { map } });
        _entry.Ret = fault == "refused" ? 144002 : 0;
        _pingCode = fault == "login refused" ? 144016 : 0;
        _entry.ClientRuntimeConfig = new RaceSpeeds(1, fault == "speeds" ? 1 : 0, 5000, 0, 0).ToMessage();

        Assert.Equal((error is null, error is null ? 1 : 0), (Enter(), _network.Requests.Count));
        Assert.Equal(fault is "refused" or "login refused" or "speeds" ? 10065 : 5000, UnionCompetitionFrameConst.SpeedMax);
        Assert.Contains(error ?? "", string.Concat(TakeErrors()));
    }

    [Fact]
    public void Notices_that_overtake_the_entry_wait_for_it_but_the_offer_of_the_helm_does_not()
    {
        Run(_model.Connect((_, _) => { }));
        Push(new UnionCompetitionMemberChangedNotify { MemberList = { TeamOf(12, 2, Me).TeamMemberList }, ServerMilli = 2_000_000 });
        Push(new UnionCompetitionArenaTeamJoinNotify { TeamInfo = TeamOf(13, captain: 4) });
        Push(new UnionCompetitionBeCaptainNotify());
        Assert.Equal(["ShowBeCaptainNotify"], _told);
        Run(_model.SendEnterRequestAndInit(_ => { }));

        Assert.Equal(3, _model.TeamsList.Count);
        Assert.Equal(12u, _model.GetMyTeamId());
        Assert.Null(_model.GetMyTeam()!.GetTeamMember(3));
        Assert.InRange(_model.ModelTimer.GetCurrentServerMilli(), 2_000_000ul, 2_000_100ul);

        // The team that lists the player is the player's, whatever the index says.
        Push(new UnionCompetitionArenaInfoNotify { ArenaInfo = new() { Teams = { TeamOf(11, 1), TeamOf(13, 4), TeamOf(12, Me) }, MyTeamIndex = 0 } });
        Assert.Equal(12u, _model.GetMyTeamId());
    }

    [Fact]
    public void A_view_may_put_a_new_round_off_and_a_newer_notice_takes_its_place()
    {
        Enter();
        _model.AddPrePerformProcessInfoCallback(_ => 1300);
        _model.OnCompetitionResetEvent += () => _told.Add("reset");
        _model.OnRoundFinishEvent += () => _told.Add("finish");
        _model.OnAfterPerformProcessInfoEvent += info => _told.Add($"{info.RoundType}");
        Push(new UnionCompetitionProcessInfoNotify { RoundProcessInfo = Round(CompetitionRoundTypeSemiFinal, CompetitionRoundScheduleTypeFinish) });
        Seconds(1);
        Push(new UnionCompetitionProcessInfoNotify { RoundProcessInfo = Round(CompetitionRoundTypeFinal, CompetitionRoundScheduleTypeStandBy) });
        Seconds(1.2);
        Assert.Empty(_told);
        Seconds(0.2);
        Assert.Equal(["reset", "CompetitionRoundTypeFinal"], _told);
    }

    [Fact]
    public void Catching_up_gives_up_thirty_seconds_after_its_last_progress()
    {
        _entry.MaxFrameIndex = 400;
        Enter();
        bool? result = null;
        float progress = -1;
        Routines.RunKept(_model.WaitForRestoringComplete(share => progress = share, hasCaughtUp => result = hasCaughtUp));
        Seconds(20);
        Push(new FSyncFrameNotify { FrameList = { new FSyncFrame { FrameIndex = 100, ImpFrameIndex = 1 } } });
        Seconds(29.5);
        Assert.Equal((null, 0.25f), (result, progress));
        Assert.Equal(["NetworkBuzyStateChanged", "SuggestReenterOnNetworkInterrupted"], _told);
        Seconds(1);
        Assert.False(result);
    }

    [Theory]
    [InlineData(1u, "KickOutServerMaintain")]
    [InlineData(0u, "KickOutUnpromoted")]
    public void The_settlement_waits_for_the_finish_shot_and_a_kick_out_for_the_settlement(uint promoted, string reason)
    {
        Enter();
        FSyncAction[] start = [.. ((int[])[1, 4, 2]).Select(type => SimulationTests.Act((UnionCompetitionFSyncActionType)type, team: 12))];
        Push(new FSyncFrameNotify
        {
            FrameList = { new FSyncFrame { FrameIndex = 1, ImpFrameIndex = 1, ActionList = { start } },
                new FSyncFrame { FrameIndex = 40, ImpFrameIndex = 2 } },
        });
        Seconds(1);
        var own = new UnionCompetitionSettlementTeam { BaseInfo = new() { TeamId = 12 }, RoomRank = 1, Promoted = promoted };
        Push(new UnionCompetitionSettlementNotify { TeamList = { own } });
        Push(new UnionCompetitionKickOutNotify { Reason = EnumUnionCompetitionKickOutReason.KickOutServerMaintain });
        Seconds(2);
        Assert.False(Windows.IsWinOpened(WinID.UIUnionCompetitionSettlement));
        Seconds(1);
        Assert.Empty(_told);

        Windows.CloseWin(WinID.UIUnionCompetitionSettlement);
        Assert.Equal(["WantExit"], _told);
        Assert.Equal(Language.GetText("UnionCompetition.Hints.KickOutBy." + reason), TopTip.Pending.Single().message);
    }

    private static UnionCompetitionRoundProcessInfo Round(EnumUnionCompetitionRoundType type, EnumUnionCompetitionRoundScheduleType phase) =>
        new() { RoundType = type, RoundScheduleType = phase };

    private static UnionCompetitionTeamInfo TeamOf(uint id, uint captain, params uint[] rowers) => new()
    {
        BaseInfo = new() { TeamId = id },
        Captain = new() { BaseInfo = new() { Uid = captain } },
        TeamMemberList = { rowers.Select(uid => new UnionCompetitionTeamMemberInfo { BaseInfo = new() { Uid = uid } }) },
    };

    private static byte[] Pack(IMessage message, uint seq) =>
        RealtimePacket.Create(message, Me, Catalogues.RaceToClient.KeyOf(message.GetType()), seq, null).Encode();

    private void Note(string name)
    {
        if (name.Split('.') is ["UnionCompetitionInnerEvents", var inner]) _told.Add(inner);
    }

    private bool Enter()
    {
        bool hasEntered = false;
        Run(_model.Connect((isConnected, _) => Assert.True(isConnected)));
        Run(_model.SendEnterRequestAndInit(result => hasEntered = result));
        return hasEntered;
    }

    private void Push(IMessage notice)
    {
        Tcp.Push(Pack(notice, 0));
        Frame();
    }

    private void Run(IEnumerator steps)
    {
        Routine routine = Routines.RunKept(steps);
        while (!routine.IsDone)
        {
            Assert.True(Clock.Uptime < 60);
            Frame();
        }
    }

    private void Seconds(double seconds)
    {
        for (double end = Clock.Uptime + seconds; Clock.Uptime < end;) Frame();
    }

    private void Frame()
    {
        foreach (ScriptedPlainSocket socket in _network.PlainSockets)
        {
            foreach (PtlHeader request in socket.Sent.Select(bytes => PtlHeader.Decode(bytes)))
            {
                IMessage reply = (CmdId)request.CmdId switch
                {
                    CmdId.UnionCompetitionEnter => _entry,
                    CmdId.Udpping => new UnionCompetitionUDPPingRsp { Ret = _pingCode },
                    _ => new OnlineRsp(),
                };
                socket.Push(Pack(reply, request.Seq));
            }

            socket.Sent.Clear();
        }

        World.Step();
        _model.Update();
    }
}
