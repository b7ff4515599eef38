namespace Tidewarden.Client;

/// <summary>
/// The server's totals of one presentation. They are written late, when it ends, so each remembers when it was learned: of all
/// totals and parked writes of a property, the one that was learned last is the one that stays.
/// </summary>
internal sealed class RewardTotals
{
    private static long s_lastOrder;

    private readonly OrderedDictionary<string, long> _realValueDict = [];
    private readonly long _order = NextOrder();

    private static IEnumerable<RewardTotals> Unwritten => RewardMgr.Instance?.UnwrittenTotals ?? [];

    public static long NextOrder() => ++s_lastOrder;

    public static bool IsOlderOneUnwritten(string key, long order) => Unwritten.Any(totals => totals._order < order && totals.Has(key));

    /// <summary>What the property will be once all that waits has been written; null when nothing waits.</summary>
    public static long? Awaited(string key)
    {
        RewardTotals? latest = Unwritten.Where(totals => totals.Has(key)).MaxBy(totals => totals._order);
        RewardDataStageEventHandler.ResumeAction? parked = RewardDataStageEventHandler.Instance.ParkedValueOf(key);
        return parked?.Order > (latest?._order ?? 0) ? parked.TargetValue : latest?._realValueDict[key];
    }

    public bool Has(string key) => _realValueDict.ContainsKey(key);

    public bool TryGet(string key, out long total) => _realValueDict.TryGetValue(key, out total);

    public void Keep(string key, long total)
    {
        if (total >= 1 && PropertyUtils.IsPropKeepByUserData(key)) _realValueDict[key] = total;
    }

    /// <summary>Sets real and shown values, and then those that were parked meanwhile.</summary>
    public void Write()
    {
        RewardDataStageEventHandler stages = RewardDataStageEventHandler.Instance;
        RewardMgr.Instance?.UnwrittenTotals.Remove(this);
        foreach ((string key, long total) in _realValueDict)
        {
            UserPropertyData property = Global.userData.GetUserPropertyData(key);
            if (stages.ParkedValueOf(key)?.Order < _order) stages.DropParkedValue(key);

            if (!IsOlderOneUnwritten(key, _order)) property.ForceResumeValue(total);
            else if (stages.ParkedValueOf(key) is null)
                stages.RegisterResumePropValueActionDict(key, new(property.ForceResumeValue, total) { Order = _order });
        }
        stages.ResumeCachePropValue();
    }

    public void WriteRealValues()
    {
        foreach ((string key, long total) in _realValueDict) Global.userData.GetUserPropertyData(key).SyncRealValue(total);
    }
}
