using Google.Protobuf;
using pb;
using static pb.EnumUnionCompetitionRoundType;

namespace Tidewarden.Client;

/// <summary>After a reconnect: asks for the whole state, and, once a round has begun, starts it over behind the curtain.</summary>
internal sealed class RaceRestore(UnionCompetitionModel model, RaceNotices notices, RaceArena arena, RaceRounds rounds)
{
    private const string LogTag = "UC:RestoreModelOnReconnnected:";

    /// <summary>Time for the frames to come again.</summary>
    private const float SecondsCovered = 2;

    private Routine? _restoring;
    private int _requests;

    public void OnTcpChannelReconnected()
    {
        int request = ++_requests;
        notices.IsRestoring = true;
        model.TcpCommunicationChannel?.SendMsg(new UnionCompetitionRestoreReq(), reply =>
        {
            if (reply is null) Debug.LogError("UnionCompetitionRestore Failed");
            if (request == _requests) OnReply(reply);
        });
    }

    public void Destroy() => _restoring?.Stop();

    private void OnReply(IMessage? message)
    {
        if (message is not UnionCompetitionRestoreRsp reply)
        {
            notices.IsRestoring = false;
            return;
        }

        // Set at once: when the curtain has closed, this time would be old and set the clock back.
        model.ModelTimer.UpdateServerMilli(reply.ServerMilli);
        _restoring?.Stop();
        if (reply is { ArenaInfo: not null, RoundProcessInfo.RoundType: not CompetitionRoundTypeNone } && rounds.HasBegun)
        {
            Debug.Log(LogTag, "DoRestoreModelOnReconnnectedInCoroutine");
            IEnumerator steps = StartOver(reply);
            _restoring = CoroutineProxy.StartWithoutStop(Global.Camera is { } rig ? rig.Cloud.Behind(CloudManage.leaf, steps) : steps);
            return;
        }

        DoRestoreModelOnReconnnected(reply);
    }

    private IEnumerator StartOver(UnionCompetitionRestoreRsp reply)
    {
        rounds.ForceReset();
        DoRestoreModelOnReconnnected(reply);
        yield return Wait.Seconds(SecondsCovered);
    }

    private void DoRestoreModelOnReconnnected(UnionCompetitionRestoreRsp reply)
    {
        Debug.Log(LogTag, "DoRestoreModelOnReconnnected");
        try
        {
            if (reply.ArenaInfo is not null) arena.AnalyseArenaInfo(reply.ArenaInfo, checkOutTeamIndexSelf: true);
            rounds.DoProcessRoundProcessInfo(reply.RoundProcessInfo);
        }
        finally
        {
            notices.IsRestoring = false;
        }
    }
}
