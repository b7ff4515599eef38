using pb;

namespace Tidewarden.Client;

/// <summary>The event's wheel: its price, its sectors, and a prize that waits to be withdrawn.</summary>
public sealed class EarningOnlineLottery
{
    /// <summary>The key of an empty sector.</summary>
    public const string NoReward = "none";

    /// <summary>The waiting prize should be offered when the window next fills.</summary>
    public bool CanWithdrawCache { get; private set; }

    public int LotteryCost { get; private set; }

    public RewardDetailData? RewardNoUsed { get; private set; }

    public List<LotteryItem> LotteryItems { get; } = [];

    public void SetCostCfg(int num) => LotteryCost = num;

    /// <summary>Replaces the sectors.</summary>
    public void SetRewardCfg(IEnumerable<EarningOnlineLotteryConfig> rows)
    {
        LotteryItems.Clear();
        LotteryItems.AddRange(rows.Select(row => new LotteryItem(row)));
    }

    public void SetCacheReward(CommonRewardItem? reward)
    {
        CanWithdrawCache = reward is not null;
        RewardNoUsed = reward is null ? null : new RewardDetailData(reward);
    }

    /// <summary>The prize was offered; it goes on waiting.</summary>
    public void PopCacheCheck() => CanWithdrawCache = false;

    /// <summary>A sector. One without a reward is empty.</summary>
    public sealed class LotteryItem(EarningOnlineLotteryConfig row)
    {
        public int Case { get; } = row.Case;

        public RewardDetailData? Reward { get; } = row.Reward is { Type: not ("" or NoReward) } reward ? new RewardDetailData(reward) : null;
    }
}

/// <summary>By the number of the sector.</summary>
public sealed class EarningOnlineLotteryItemComparer : IComparer<EarningOnlineLotteryConfig>
{
    public static readonly EarningOnlineLotteryItemComparer Instance = new();

    public int Compare(EarningOnlineLotteryConfig? x, EarningOnlineLotteryConfig? y) => (x?.Case ?? 0) - (y?.Case ?? 0);
}
