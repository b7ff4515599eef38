namespace Tidewarden.Client;

/// <summary>What a film has won in the lottery: the argument of the event "AdvertisingLotteryReward".</summary>
/// <param name="RewardIndex">The prize's place, from 0.</param>
public sealed record AdvertisingLotteryReward(int RewardIndex, RewardDisplayInfo RewardInfo);
