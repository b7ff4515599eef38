using Google.Protobuf;
using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.ZALT_ERR;

namespace Tidewarden.Server;

/// <summary>Answers the requests of admitted players. Null is no answer: the request does not belong on that channel.</summary>
internal sealed class RaceDesk(RaceHall hall)
{
    private const uint OldestClient = 1;

    /// <summary>A client asks once a second, and the answer is a thousand times the size of the question.</summary>
    private const long ResendInterval = 500;

    public static IMessage? AnswerDatagram(RaceVisit visit, IMessage request, long now) => request switch
    {
        OnlineReq => new OnlineRsp { Ret = 0 },
        UnionCompetitionUDPPingReq => new UnionCompetitionUDPPingRsp { Ret = 0 },
        UnionCompetitionUdpLoginReq => new UnionCompetitionUdpLoginRsp { Ret = 0 },
        FSyncResendFrameReq resend => Resend(visit, resend, now),
        _ => null,
    };

    /// <summary>Only entering and restoring make a connection the visit's own; on any other only the keep-alive and goodbye count.</summary>
    public IMessage? Answer(RaceVisit visit, RaceConnection connection, IMessage request, long now)
    {
        if (request is UnionCompetitionEnterReq or UnionCompetitionRestoreReq && visit.Connection != connection)
        {
            visit.Connection?.Close();
            visit.Connection = connection;
        }

        if (visit.Connection == connection) visit.Team?.TryBoard(visit, now);
        return request switch
        {
            OnlineReq => KeepAlive(visit, connection),
            UnionCompetitionWantExitReq => Exit(visit),
            _ when visit.Connection != connection => null,
            UnionCompetitionEnterReq enter => Enter(visit, enter, now),
            UnionCompetitionRestoreReq => Restore(visit, now),
            UnionCompetitionCaptainCommandReq order => Order(visit, order.Command, now),
            UnionCompetitionMemberOperationReq answer => Row(visit, answer.Operation, now),
            UnionCompetitionSwitchSideReq => new UnionCompetitionSwitchSideRsp { Ret = (int)SwitchSide(visit, now) },
            UnionCompetitionMemberListReq list => ListMembers(visit, list.TeamID),
            UnionCompetitionExchangeCaptainReq exchange => new UnionCompetitionExchangeCaptainRsp { Ret = (int)HandOver(visit, exchange, now) },

            // Places and times come from the server's own simulation.
            UnionCompetitionReachFinishLineReq => new UnionCompetitionReachFinishLineRsp { Ret = 0 },
            _ => null,
        };
    }

    private static FSyncResendFrameRsp Resend(RaceVisit visit, FSyncResendFrameReq request, long now)
    {
        if (visit is not { Team.Room.Heat: { } heat, Ticket.Race.ResendsFrames: true })
            return new() { Ret = (int)EUnioncompRoomNotInRunning };
        if (now - visit.ResentAt < ResendInterval) return new() { Ret = (int)EUnioncompOperationRepeat };
        visit.ResentAt = now;
        heat.Frames.Resend(request.SegmentList).ForEach(visit.PushDatagram);
        return new() { Ret = 0 };
    }

    private static OnlineRsp KeepAlive(RaceVisit visit, RaceConnection connection)
    {
        if (visit.Connection == connection) visit.UnconfirmedSettlement = null;
        return new OnlineRsp { Ret = 0 };
    }

    private static UnionCompetitionRestoreRsp Restore(RaceVisit visit, long now)
    {
        // The client takes these two after the reply.
        if (visit.UnconfirmedSettlement is { } settlement) visit.Push(settlement);
        if (visit.SentHomeFor is { } reason) visit.SendHome(reason, now);

        if (visit is { Team: { Room: { } room } team, Ticket.Race: var race })
            return new() { Ret = 0, ArenaInfo = room.Describe(team), RoundProcessInfo = race.ProcessInfo(), ServerMilli = (ulong)now };
        var noRound = new UnionCompetitionRoundProcessInfo { RoundScheduleType = CompetitionRoundScheduleTypeNotStarted };
        return new() { Ret = (int)EUnioncompRoomInexistence, RoundProcessInfo = noRound, ServerMilli = (ulong)now };
    }

    private static UnionCompetitionCaptainCommandRsp Order(RaceVisit visit, EnumUnionCompetitionCaptainCommand command, long now)
    {
        ZALT_ERR code = visit.Team is not { } team ? EUnioncompNotTeam
            : team.Crew.Captain?.Uid != visit.Uid ? EUnioncompNotCaptain
            : team.Ship?.Steer(command, now) ?? EUnioncompNotInRunning;
        return new UnionCompetitionCaptainCommandRsp { Ret = (int)code, NextCommandTime = (ulong)(visit.Team?.Ship?.NextOrderAt ?? 0) };
    }

    private static UnionCompetitionMemberOperationRsp Row(RaceVisit visit, EnumUnionCompetitionMemberOperation operation, long now)
    {
        if (visit.Team?.Ship is not { } ship)
            return new() { Ret = (int)(visit.Team is null ? EUnioncompNotTeam : EUnioncompNotInRunning) };
        ZALT_ERR code = ship.Answer(visit.Uid, operation, now, out UnionCompetitionFSyncActionType action);
        return new UnionCompetitionMemberOperationRsp { Ret = (int)code, ActType = action, CaptainCommand = ship.Order?.Command ?? default };
    }

    private static ZALT_ERR SwitchSide(RaceVisit visit, long now)
    {
        if (visit.Team is not { } team) return EUnioncompNotTeam;
        bool hasMoved = false;
        team.Rearrange(now, () => hasMoved = team.Crew.TrySwitchSide(visit.Uid));
        return hasMoved ? Init : EUnioncompNoPositionSwitch;
    }

    private static UnionCompetitionMemberListRsp ListMembers(RaceVisit visit, uint teamId) => visit.Team is { } team && team.Id == teamId
        ? new() { Ret = 0, MemberList = { team.Crew.Rowers.Select(rower => rower.Sailor.UserInfo()) } }
        : new() { Ret = (int)EUnioncompTeamInexistence };

    private static ZALT_ERR HandOver(RaceVisit visit, UnionCompetitionExchangeCaptainReq request, long now)
    {
        if (visit.Team is not { } team || team.Id != request.TeamID) return EUnioncompTeamInexistence;
        if (team.Crew.Captain?.Uid != visit.Uid) return EUnioncompNotCaptain;
        if (visit.Ticket?.Race.Phase == CompetitionRoundScheduleTypeRunning) return EUnioncompCompNotStandby;
        bool isHandedOver = false;
        team.Rearrange(now, () => isHandedOver = team.Crew.TryHandOver((int)request.UID));
        return isHandedOver ? Init : EUnioncompNilMemberinfo;
    }

    private UnionCompetitionEnterRsp Enter(RaceVisit visit, UnionCompetitionEnterReq request, long now)
    {
        if (request.ClientVersion < OldestClient) return new() { Ret = (int)EUnioncompCliVersionTooOld };
        if (visit.Ticket is not ({ IsOver: false } race, var team)) return new() { Ret = (int)EUnioncompNotOpen };
        if (team.IsIn) race.Open(team, now);

        // Opening its room has sailed the round up to now, which may have put the team out.
        if (!team.IsIn) return new() { Ret = (int)EUnioncompNotPromoted };
        if (!team.TryBoard(visit, now)) return new() { Ret = (int)EUnioncompFull };
        hall.NoteEntry(visit, race);
        RaceRoom room = team.Room!;
        return new UnionCompetitionEnterRsp
        {
            Ret = 0,
            ArenaInfo = room.Describe(team),
            RoundProcessInfo = race.ProcessInfo(),
            ServerMilli = (ulong)now,
            MaxFrameIndex = room.Heat?.Frames.Count ?? 0,
            MaxImpFrameIndex = room.Heat?.Frames.ImportantCount ?? 0,
            ClientRuntimeConfig = hall.Rules.Speeds.ToMessage(),
        };
    }

    private UnionCompetitionWantExitRsp Exit(RaceVisit visit)
    {
        hall.SeeOff(visit);
        return new UnionCompetitionWantExitRsp { Ret = 0 };
    }
}
