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

    private Spending SpentBy(Player player)
    {
        var spent = player.State<Spending>();
        if (spent.Week != Clock.Week()) (spent.Week, spent.Cents) = (Clock.Week(), 0);
        return spent;
    }

    [Saved("purse")]
    private sealed class Spending
    {
        public int Week { get; set; }
        public long Cents { get; set; }
    }
}
