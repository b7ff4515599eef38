namespace Tidewarden.Client;

/// <summary>Claims the picked entries, and hands the server's whole reply (null for none) to the callback, whatever its code.</summary>
public delegate void RequestOptionalRewardHandler(IReadOnlySet<string> pickedKeys, object? specificParam, Action<JsonNode?> onReply);

/// <summary>A reward of which the player picks some entries.</summary>
public sealed class OptionalRewardData(JsonNode? array, RequestOptionalRewardHandler? onRequest, int canSelect, object? param)
{
    public readonly RewardData rewardData = new(array);
    public readonly RequestOptionalRewardHandler? onRequestOptionalReward = onRequest;
    public readonly int canSelectNum = canSelect;
    public readonly object? specificParam = param;
}
