using pb;

namespace Tidewarden.Client;

/// <summary>The happy hours of the wheel challenge: while they are on, each level brings something more. They are listed a day ahead.</summary>
[ActivityRecord(ActivityName.WheelLimitedTime)]
public sealed class ActDataWheelEventLimited(JsonNode? json) : ActivityData(json)
{
    private readonly Dictionary<int, RewardDetailData> _configDict = [];

    public override bool IsShowAble()
    {
        if (_startTimestamp > NewDays.LocalTimeStamp || HasRunOut) return false;
        return ActivityCenterMgr.Instance.GetActDataByID(ActivityName.WheelEvent) is ActDataWheelEvent { IsEnableLimitActivity: true };
    }

    public override void OnInitData() => CoroutineProxy.Start(
        ConfigCenterMgr.Instance.RequestConfig<WheelLimitedTimeRewardConfigAry>(ConfigKeys.WheelEventLimitedRewardConfig, SetupConfig));

    /// <summary>Sized for the player's island; null for a level without any.</summary>
    public RewardDetailData? GetRewardData(int wheelEventLevel)
    {
        if (!IsActive || !_configDict.TryGetValue(wheelEventLevel, out RewardDetailData? reward) || reward.PropertyKey == "") return null;
        return RewardMgr.Instance.GetRewardByIslandCoefficient(reward);
    }

    private void SetupConfig(WheelLimitedTimeRewardConfigAry table)
    {
        foreach (WheelLimitedTimeRewardConfig row in table.Ary)
            _configDict[row.Level] = new RewardData(row.Reward).GetRewardByIndex(0);
    }
}
