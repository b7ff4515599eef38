using System.Text.Json.Serialization;

namespace Tidewarden.Server;

/// <summary>The play money that stands in for real money: so much a week, or a purchase would be a press and nothing more.</summary>
internal sealed class Purse : Feature
{
    /// <summary>In cents.</summary>
    public long LeftOf(Player player) => Math.Max(0, Get<Shop>().Rules.PurseAWeek - SpentBy(player).Cents);

    /// <summary>False, and nothing is taken, when there is less left.</summary>
    public bool TryPay(Player player, long cents)
    {
        if (cents < 0 || cents > LeftOf(player)) return false;
        SpentBy(player).Cents += cents;
        return true;
    }

    private Spending SpentBy(Player player) => player.State<Spending>(Clock.Week());

    [Saved("purse")]
    private sealed class Spending : IPeriod
    {
        [JsonPropertyName("week")] public int Period { get; set; }
        public long Cents { get; set; }
    }
}
