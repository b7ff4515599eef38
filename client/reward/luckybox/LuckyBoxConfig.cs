namespace Tidewarden.Client;

/// <summary>What one kind of lucky box may hold.</summary>
public sealed class LuckyBoxConfig
{
    public RewardData Reward { get; init; } = new();
    public RewardDetailData? SpecialReward { get; init; }
    public string SpecialRewardTips { get; init; } = "";
}
