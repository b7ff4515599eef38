namespace Tidewarden.Client;

/// <summary>One reward: its entries in order.</summary>
public sealed class RewardData
{
    public List<RewardDetailData> RewardList { get; } = [];
}
