namespace Tidewarden.Client;

/// <summary>What the last video earned.</summary>
public sealed class ADRevenueData
{
    public string AdGroupName { get; set; } = "";
    public float PublisherRevenue { get; set; }
    public string Currency { get; set; } = "";

    public void Reset() => (AdGroupName, PublisherRevenue, Currency) = ("", 0, "");
}
