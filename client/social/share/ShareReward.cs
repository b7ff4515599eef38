namespace Tidewarden.Client;

/// <summary>What sharing something brings, and how often the player has had it.</summary>
public sealed class ShareReward(JsonNode? json)
{
    public ShareRewardConfig shareRewardCfg { get; } = new(json.GetJson("cfg"));

    public int rewardCount { get; set; } = json.GetInt("rewardCount");

    public RewardData rewardData => shareRewardCfg.rewardData;

    public bool CanReward => rewardData.RewardCount > 0 && rewardCount < shareRewardCfg.rewardLimit;
}

public sealed class ShareRewardConfig(JsonNode? json)
{
    public string typeName { get; } = json.GetString("name");
    public string shareRewardChannel { get; } = json.GetString("channel");
    public int rewardLimit { get; } = json.GetInt("rewardLimit");
    public RewardData rewardData { get; } = new(json.GetJson("rewardList"));
}

public static class ShareRewardName
{
    public const string Recruitment = "recruitment", PassFriend = "passFriend";
}

public static class ShareChannel
{
    public const string Facebook = "fb", Messager = "message";
}
