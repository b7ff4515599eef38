using static Tidewarden.Wire.UnionCompetitionFrameTrigger;

namespace Tidewarden.Wire;

/// <summary>Something that happened in a frame, to be told when the frame is whole.</summary>
public sealed class UnionCompetitionFrameTrigger
{
    public enum TriggerType { Collide = 1, ReachFinishLine, MemberOperationResultChanged, CompetitionFinish }

    public TriggerType triggerType;

    /// <summary>The team.</summary>
    public uint param1;

    public uint param2;
}

/// <summary>The triggers of the frame that is being executed. Their objects are used again: catching up runs thousands of frames.</summary>
public sealed class UnionCompetitionFrameTriggerCollector
{
    private readonly List<UnionCompetitionFrameTrigger> _triggerList = [];
    private readonly Dictionary<TriggerType, Queue<UnionCompetitionFrameTrigger>> _dicTriggerListCache = [];

    /// <summary>0 between frames.</summary>
    public uint FrameIndex { get; set; }

    public void AddCollideTrigger(uint teamId) => AddTriggerByType(TriggerType.Collide).param1 = teamId;

    public void AddReachFinishLineTrigger(uint teamId) => AddTriggerByType(TriggerType.ReachFinishLine).param1 = teamId;

    public void AddMemberOperationResultTrigger(uint teamId) => AddTriggerByType(TriggerType.MemberOperationResultChanged).param1 = teamId;

    public void AddCompetitionFinishTrigger() => AddTriggerByType(TriggerType.CompetitionFinish);

    public UnionCompetitionFrameTrigger AddTriggerByType(TriggerType type)
    {
        if (!EnsureTriggerCacheItem(type).TryDequeue(out UnionCompetitionFrameTrigger? trigger))
            trigger = new() { triggerType = type };
        _triggerList.Add(trigger);
        return trigger;
    }

    public void LoopAllTriggerDo(Action<UnionCompetitionFrameTrigger> action)
    {
        for (int i = 0; i < _triggerList.Count; i++) action(_triggerList[i]);
    }

    public void ClearAll()
    {
        foreach (UnionCompetitionFrameTrigger trigger in _triggerList)
            EnsureTriggerCacheItem(trigger.triggerType).Enqueue(trigger);
        _triggerList.Clear();
    }

    public void Reset()
    {
        _triggerList.Clear();
        _dicTriggerListCache.Clear();
    }

    private Queue<UnionCompetitionFrameTrigger> EnsureTriggerCacheItem(TriggerType triggerType) =>
        _dicTriggerListCache.TryGetValue(triggerType, out var idle) ? idle : _dicTriggerListCache[triggerType] = [];
}
