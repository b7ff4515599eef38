namespace Tidewarden.Client;

/// <summary>The activity of the gift bags for a player's first three payments.</summary>
[ActivityRecord(ActivityName.TriplePay)]
public sealed class ActDataTriplePay(JsonNode? json) : ActivityData(json)
{
    /// <summary>The bag whose turn it is: "firstPay", "secondPay" or "thirdPay".</summary>
    public string Type { get; } = json.GetString("giftType");
}
