using pb;
using static pb.EnumUnionCompetitionRoundScheduleType;
using static pb.EnumUnionCompetitionRoundType;

namespace Tidewarden.Client;

/// <summary>Follows the rounds and their phases: what each starts, stops and resets, and the wait of one who comes in late.</summary>
internal sealed class RaceRounds(UnionCompetitionModel model, UnionCompetitionFrameSync frameSync, UnionCompetitionModelRuntimeRanking ranking)
{
    /// <summary>How many frames behind a player may enter without a wait, and how many may still be missing when a wait ends.</summary>
    private const uint FramesWorthAWait = 20, FramesMissingAtMost = 50;

    private const float PollSeconds = 0.1f;
    private const double SecondsWithoutProgress = 30;

    private EnumUnionCompetitionRoundType _lastRoundType;
    private Routine? _delayProcessRoundProcessCoroutine;
    private uint _restoreToMaxFrameIndex;
    private bool _waitForRestoringEnabled;
    private bool _isDestroyed;

    public event Action? Reset, ForcedReset, RoundFinished, CompetitionFinished;

    public event Action<UnionCompetitionRoundProcessInfo>? PerformedLate;

    public List<Func<UnionCompetitionRoundProcessInfo, int>> OnPrePerformProcessInfoCallbackList { get; } = [];

    public bool HasBegun => _lastRoundType != CompetitionRoundTypeNone;

    public bool NeedRestoreOnInit { get; private set; }

    /// <summary>Takes the round at the entry as the last one, so that a player who enters at its end is reset for the next.</summary>
    public void Enter(UnionCompetitionRoundProcessInfo? info)
    {
        _lastRoundType = info?.RoundType ?? CompetitionRoundTypeNone;
        if (info?.RoundScheduleType is CompetitionRoundScheduleTypeStandBy or CompetitionRoundScheduleTypeRunning)
            frameSync.Start();
        ranking.Enabled = info?.RoundScheduleType == CompetitionRoundScheduleTypeRunning;
    }

    public void ExpectFrames(FSyncManager frames, uint maxFrameIndex)
    {
        NeedRestoreOnInit = frames.GetMaxVerifiedFrameIndex() + FramesWorthAWait < maxFrameIndex;
        _waitForRestoringEnabled = true;
        _restoreToMaxFrameIndex = maxFrameIndex;
    }

    public IEnumerator WaitForRestoringComplete(FSyncManager frames, Action<float>? onRestoringProgress, Action<bool>? onResult)
    {
        // The frames of a round that is over by now would never come.
        if (_waitForRestoringEnabled)
        {
            frames.SetMaxFrameIndex(_restoreToMaxFrameIndex);
            frames.StartCheckResendInCoroutine();
        }

        uint start = frames.GetMaxVerifiedFrameIndex(), verified = start;
        double progressedAt = Time.ExactNow;
        while (!HasCaughtUp(frames) && !Time.Reached(progressedAt + SecondsWithoutProgress))
        {
            float progress = ((float)verified - start) / ((float)Math.Max(frames.GetMaxReceivedFrameIndex(), _restoreToMaxFrameIndex) - start);
            Debug.Log("Restoring:", progress);
            onRestoringProgress?.Invoke(Math.Clamp(progress, 0, 1));
            yield return Wait.Seconds(PollSeconds);
            if (frames.GetMaxVerifiedFrameIndex() != verified)
            {
                verified = frames.GetMaxVerifiedFrameIndex();
                progressedAt = Time.ExactNow;
            }
        }

        onResult?.Invoke(HasCaughtUp(frames) && !_isDestroyed);
    }

    /// <summary>Takes a change of round or phase. A view may delay it, to close a curtain first. A newer change replaces one that waits.</summary>
    public void ProcessRoundProcessInfo(UnionCompetitionRoundProcessInfo roundProcessInfo)
    {
        if (roundProcessInfo.RoundType != _lastRoundType) _waitForRestoringEnabled = false;
        int delay = OnPrePerformProcessInfoCallbackList.ToArray().Select(ask => ask(roundProcessInfo)).DefaultIfEmpty().Max();
        ranking.Enabled = false;
        ranking.ClearRankingList();
        if (delay < 1)
        {
            DoProcessRoundProcessInfo(roundProcessInfo);
            return;
        }

        _delayProcessRoundProcessCoroutine?.Stop();
        _delayProcessRoundProcessCoroutine = CoroutineProxy.Start(
            Utils.DelayInvoke(() => DoProcessRoundProcessInfo(roundProcessInfo), delay / 1000f));
    }

    public void DoProcessRoundProcessInfo(UnionCompetitionRoundProcessInfo? roundProcessInfo)
    {
        if (roundProcessInfo is not { RoundType: var round, RoundScheduleType: var schedule })
        {
            Debug.LogError("DoProcessRoundProcessInfo,", "roundProcessInfo=null");
            return;
        }

        // A change that still waits is older, and is dropped. Its curtain has to open all the same.
        bool wasPutOff = _delayProcessRoundProcessCoroutine is { IsDone: false };
        _delayProcessRoundProcessCoroutine?.Stop();

        model.ProcessInfo.AnalyseServerData(roundProcessInfo);
        if (HasBegun && round != _lastRoundType)
        {
            frameSync.Reset();
            if (schedule == CompetitionRoundScheduleTypeStandBy) frameSync.Start();
            model.ResetModel();
            Reset?.Invoke();
        }

        // Also in the same round: a restore has stopped the frames.
        if (schedule == CompetitionRoundScheduleTypeRunning) frameSync.Start();
        if (schedule == CompetitionRoundScheduleTypeFinish) RoundFinished?.Invoke();
        if (schedule == CompetitionRoundScheduleTypeNotStarted && _lastRoundType == CompetitionRoundTypeFinal)
            CompetitionFinished?.Invoke();
        ranking.Enabled = schedule == CompetitionRoundScheduleTypeRunning;
        _lastRoundType = round;
        if (wasPutOff) PerformedLate?.Invoke(roundProcessInfo);
    }

    public void ForceReset()
    {
        frameSync.Reset();
        model.ResetModel();
        ForcedReset?.Invoke();
    }

    public void Destroy()
    {
        _waitForRestoringEnabled = false;
        _isDestroyed = true;
        _delayProcessRoundProcessCoroutine?.Stop();
    }

    private bool HasCaughtUp(FSyncManager frames) => !_waitForRestoringEnabled
        || frames.GetMaxVerifiedFrameIndex() >= Math.Max((long)frames.GetMaxReceivedFrameIndex() - FramesMissingAtMost, _restoreToMaxFrameIndex);
}
