using pb;

namespace Tidewarden.Client;

/// <summary>Whoever has a team's helm. A captain has no place among the rowers, so the members' getters give their empty values.</summary>
public sealed class UnionCompetitionModelTeamCaptain : UnionCompetitionModelTeamMember
{
    private UnionCompetitionTeamCaptainInfo? _unionCompetitionTeamCaptainInfo;
    private EnumUnionCompetitionCaptainCommand _lastCommand;
    private UnionCompetitionCaptainCommandNotify? _lastCommandNotify;
    private ulong _nextCommandTime;

    public event Action? OnCaptainCommandChangedEvent;

    public event Action? OnNextCommandTimeChangedEvent;

    public void AnalyseServerData(UnionCompetitionTeamCaptainInfo? captainInfo)
    {
        _unionCompetitionTeamCaptainInfo = captainInfo;
        AnalyseServerData(captainInfo?.BaseInfo);
        if (captainInfo is not null) ResetLastCaptainCommand(captainInfo.LastCommand);
    }

    public void HandleUnionCompetitionCaptainCommandNotify(UnionCompetitionCaptainCommandNotify notifyCommand)
    {
        _lastCommandNotify = notifyCommand;
        ResetLastCaptainCommand(notifyCommand.Command);
    }

    public void SetNextCommandTime(ulong nextCommandTime)
    {
        _nextCommandTime = nextCommandTime;
        OnNextCommandTimeChangedEvent?.Invoke();
    }

    public void ResetLastCaptainCommand(EnumUnionCompetitionCaptainCommand lastCommand)
    {
        _lastCommand = lastCommand;
        OnCaptainCommandChangedEvent?.Invoke();
    }

    public EnumUnionCompetitionCaptainCommand GetLastCaptainCommand() => _lastCommand;

    public UnionCompetitionCaptainCommandNotify? GetLastCaptainCommandNotify() => _lastCommandNotify;

    /// <summary>The server's milliseconds from which the next order may be given; 0 before the first.</summary>
    public ulong GetNextCommandTime() => _nextCommandTime;

    public string GetCaptainName() => _unionCompetitionTeamCaptainInfo?.BaseInfo?.Name ?? "";

    public uint GetCaptainUid() => _unionCompetitionTeamCaptainInfo?.BaseInfo?.Uid ?? 0;

    public override void Reset()
    {
        base.Reset();
        _lastCommand = EnumUnionCompetitionCaptainCommand.CaptainCommandNone;
        _nextCommandTime = 0;
    }

    public override void Destroy()
    {
        base.Destroy();
        _unionCompetitionTeamCaptainInfo = null;
        _lastCommandNotify = null;
    }
}
