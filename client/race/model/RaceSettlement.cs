using pb;
using static pb.EnumUnionCompetitionKickOutReason;

namespace Tidewarden.Client;

/// <summary>Shows a round's result. When the server sends the player out of the race, that waits until the result's window has closed.</summary>
internal sealed class RaceSettlement(UnionCompetitionModel model)
{
    private const string KickOutKey = "UnionCompetition.Hints.KickOutBy.";

    /// <summary>Milliseconds from the line to the window, for the finish shot.</summary>
    private const long FinishShotTime = 3200;

    private readonly Dictionary<uint, UnionCompetitionSettlementTeam> _dicSettlementTeams = [];
    private UnionCompetitionKickOutNotify? _lastKickOutNotify;
    private ulong _lastSettlementNofifyRecvMilli;
    private ulong _myTeamEndAt;
    private bool _kickOutEnabled = true;
    private Routine? _showing;
    private bool _isDestroyed;

    public event Action<UnionCompetitionSettlementNotify>? DataGot;

    public event Action<UnionCompetitionSettlementNotify>? PanelShown;

    public UnionCompetitionSettlementNotify? Last { get; private set; }

    public IReadOnlyDictionary<uint, UnionCompetitionSettlementTeam> TeamsByRank => _dicSettlementTeams;

    public ulong ElapsedTime => Now - _lastSettlementNofifyRecvMilli;

    private ulong Now => model.ModelTimer.GetCurrentServerMilli();

    public static void DoKickoutByReason(EnumUnionCompetitionKickOutReason kickOutReason)
    {
        string text = Language.GetText(KickOutKey + Messages.NameOf(kickOutReason));
        TopTip.Show(text != "" ? text : Language.GetText(KickOutKey + "_Undefined_"));
        EventCenter.Invoke(UnionCompetitionInnerEvents.WantExit);
    }

    public static void KickOutByServer(UnionCompetitionKickOutNotify kickOutNotify) => DoKickoutByReason(kickOutNotify.Reason);

    public void NoteMyFinish() => _myTeamEndAt = Now;

    public void HandleSettlement(UnionCompetitionSettlementNotify notify)
    {
        // The clock first: what has passed is counted from the time that the notice brings.
        model.ModelTimer.UpdateServerMilli(notify.ServerMilli);
        Last = notify;
        _lastSettlementNofifyRecvMilli = Now;
        foreach (UnionCompetitionSettlementTeam team in notify.TeamList) _dicSettlementTeams[team.RoomRank] = team;
        _kickOutEnabled = false;
        _showing?.Stop();
        _showing = CoroutineProxy.Start(DelayShowSettlementPanel(notify));
        DataGot?.Invoke(notify);
    }

    public void HandleIncrement(UnionCompetitionSettlementIncrementalNotify notify)
    {
        if (notify.Team is not { } team) return;
        _dicSettlementTeams[team.RoomRank] = team;
        model.ModelTimer.UpdateServerMilli(notify.ServerMilli);
        EventCenter.Invoke(EventNames.UnionCompetitionSettlementTeamAdd, new object[] { (int)team.RoomRank, team });
    }

    public void HandleKickOut(UnionCompetitionKickOutNotify notify)
    {
        _lastKickOutNotify = notify;
        if (_kickOutEnabled) KickOutByServer(notify);
    }

    /// <summary>A kick-out that is held back stays so.</summary>
    public void Reset()
    {
        _myTeamEndAt = 0;
        _lastSettlementNofifyRecvMilli = 0;
        Last = null;
        _dicSettlementTeams.Clear();
    }

    /// <summary>A window that is still open then closes without sending anybody anywhere.</summary>
    public void Destroy()
    {
        _isDestroyed = true;
        _showing?.Stop();
    }

    private IEnumerator DelayShowSettlementPanel(UnionCompetitionSettlementNotify notify)
    {
        bool isFinal = model.ProcessInfo.GetCompetitionRoundType() == EnumUnionCompetitionRoundType.CompetitionRoundTypeFinal;
        long elapsed = (long)(Now - _myTeamEndAt);
        if (_myTeamEndAt != 0 && elapsed < FinishShotTime)
            yield return Wait.Seconds(Math.Min(FinishShotTime - elapsed, FinishShotTime) / 1000f);

        bool promoted = model.GetMyTeam() is { } mine && notify.TeamList.Any(team => team.BaseInfo?.TeamId == mine.GetTeamId() && team.Promoted != 0);
        Debug.Log("UC:UnionCompetitionModel.DelayShowSettlementPanel,promoted=", promoted);
        yield return UIManager.Instance.OpenWin(
            WinID.UIUnionCompetitionSettlement, _ => OnPanelClosed(isFinal, promoted), new RaceResult(model, notify, IsRoundEnd: true));
        PanelShown?.Invoke(notify);
    }

    private void OnPanelClosed(bool isFinal, bool promoted)
    {
        if (_isDestroyed) return;
        Debug.Log("UC:DelayShowSettlementPanel Show Complete, promoted = ", promoted);
        _kickOutEnabled = true;
        if (isFinal) DoKickoutByReason(KickOutGameOver);
        else if (!promoted) DoKickoutByReason(KickOutUnpromoted);
        else if (_lastKickOutNotify is { } held) KickOutByServer(held);
    }
}
