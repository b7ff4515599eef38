namespace Tidewarden.Server;

/// <summary>Sales go round by their table, one group at a time, and are the same for everybody.</summary>
internal sealed class Sales : Feature
{
    private const int SecondsAnHour = 3600;

    /// <summary>Null between two sales.</summary>
    public Sale? Current =>
        Shared.Find<Arranged>("") is { } arranged && arranged.Until > Clock.Now ? arranged.Sale
        : Game.Options.Calendar ? ByTable()
        : null;

    private IReadOnlyList<Row> Rows => Tables.Rows<Row>("Sales");

    [Command("sale", "from the next login on, for a day or so long, this group (money, energy, prop, diamond, guardCardBox) is on sale, or none")]
    public void Arrange(string group, TimeSpan length = default)
    {
        var arranged = Shared.Get<Arranged>();
        arranged.Until = Clock.Now + (length == default ? ServerClock.SecondsADay : (long)length.TotalSeconds);
        Row? row = Rows.FirstOrDefault(row => row.Group != 0 && $"{(ShopGroup)row.Group}".Equals(group, StringComparison.OrdinalIgnoreCase));
        if (row is null && group != "none") throw new ControlException($"The table has no sale of \"{group}\".");
        arranged.Sale = row?.Until(arranged.Until);
    }

    private Sale? ByTable()
    {
        long end = Clock.Now - (Clock.Now - Clock.StartOfDay(0)) % (Rows.Sum(row => row.Hours) * SecondsAnHour);
        foreach (Row row in Rows)
        {
            end += row.Hours * SecondsAnHour;
            if (end > Clock.Now) return row.Group == 0 ? null : row.Until(end);
        }

        return null;
    }

    private sealed record Row(int Group, int Hours, int Off, int More)
    {
        public Sale Until(long end) => new((ShopGroup)Group, Off, More, end);
    }

    [Saved("arrangedSale")]
    private sealed class Arranged
    {
        public long Until { get; set; }
        public Sale? Sale { get; set; }
    }
}

/// <summary>So many percent off the price, or more of the goods. The client shows only one of the two, and the store's prices are fixed.</summary>
internal sealed record Sale(ShopGroup Group, int Off, int More, long End)
{
    public Product Apply(Product product) =>
        product.Group != Group ? product
        : Off > 0 && product.Currency != null ? product with { Discount = Math.Min(product.Price * Off / 100, int.MaxValue) }
        : product with { Bonus = Math.Min(product.Goods[0].Amount * More / 100, int.MaxValue) };
}
