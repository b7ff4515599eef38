namespace Tidewarden.Client;

/// <summary>The activity of the gift bags for a player's first three payments.</summary>
public sealed class ActDataTriplePay(string type) : ActivityData(ActivityId)
{
    public const string ActivityId = "firstPay";

    /// <summary>The bag whose turn it is: "firstPay", "secondPay" or "thirdPay".</summary>
    public string Type => type;
}
