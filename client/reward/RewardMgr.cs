namespace Tidewarden.Client;

/// <summary>Shows rewards, one at a time.</summary>
public sealed class RewardMgr : ComponentSingleton<RewardMgr>
{
    public bool IsDisplayingReward { get; internal set; }

    /// <param name="gains">Amounts to add, by property key.</param>
    public void SyncPropertyByIncrement(JsonNode? gains)
    {
        foreach ((string key, JsonNode? amount) in gains as JsonObject ?? []) Global.userData.GetUserPropertyData(key).Value += JsonUtils.ToLong(amount);
    }
}
