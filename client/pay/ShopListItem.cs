namespace Tidewarden.Client;

/// <summary>One product of the catalogue.</summary>
public sealed class ShopListItem
{
    public ShopType buyType;
    public RewardData reward = new();

    /// <summary>What reports call it; may be empty.</summary>
    public string ProductId = "";

    public string pid = "";

    public RewardDetailData RewardDetail => reward.GetRewardByIndex(0);

    public string PropName => RewardDetail.PropertyKey;

    public long BuyNumTotal => RewardDetail.Num;
}
