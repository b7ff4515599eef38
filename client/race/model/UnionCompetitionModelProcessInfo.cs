using pb;

namespace Tidewarden.Client;

/// <summary>The round and its phase, as the server has announced them. Times are milliseconds, and -1 before the first announcement.</summary>
public sealed class UnionCompetitionModelProcessInfo
{
    private UnionCompetitionModelTimer _modelTimer = new();

    public event Action? OnRoundProcessInfoChangedEvent;

    public UnionCompetitionRoundProcessInfo? RoundProcessInfo { get; private set; }

    /// <summary>A routine.</summary>
    public IEnumerator Initialize(UnionCompetitionModelTimer modelTimer, Action<bool>? onInitializeResult)
    {
        _modelTimer = modelTimer;
        onInitializeResult?.Invoke(true);
        yield break;
    }

    public void AnalyseServerData(UnionCompetitionRoundProcessInfo? unionCompetitionRoundProcessInfo)
    {
        RoundProcessInfo = unionCompetitionRoundProcessInfo;
        OnRoundProcessInfoChangedEvent?.Invoke();
    }

    public EnumUnionCompetitionRoundType GetCompetitionRoundType() => RoundProcessInfo?.RoundType ?? default;

    public EnumUnionCompetitionRoundScheduleType GetCompetitionRoundScheduleType() => RoundProcessInfo?.RoundScheduleType ?? default;

    /// <summary>Negative once the phase should have ended.</summary>
    public int GetTimeRemainsBeforeNextState() => RoundProcessInfo is { } info ? (int)(info.TimeEndAt - _modelTimer.GetCurrentServerMilli()) : -1;

    public int GetTimeRemainsElapsedCurrentState() =>
        RoundProcessInfo is { } info ? (int)(_modelTimer.GetCurrentServerMilli() - info.TimeStartAt) : -1;

    public long GetTimeEndAt() => (long?)RoundProcessInfo?.TimeEndAt ?? -1;
}
