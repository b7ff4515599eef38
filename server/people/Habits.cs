namespace Tidewarden.Server;

/// <summary>A few spins, of which only the coins and shields count: rounds against others are habits of their own.</summary>
internal sealed class SpinningHabit : Feature, IHabit
{
    public int Weight => 10;

    public void Act(Player person)
    {
        var wheel = Get<Spins>();
        for (int spins = Dice.Between(2, 8); spins > 0; spins--)
        {
            ZhuanPanShowItem sector = wheel.SectorsOf(person)[wheel.Draw(person)];
            if (sector.Key == "money") Rewards.Add(person, Prop.Money, sector.Value);
            if (sector.Key == "shield") Get<ShieldSector>().Pay(new Spin(person, sector.Key, sector.Value, 1, []));
        }
    }
}

/// <summary>Buys the cheapest level by the same rules as anybody, but keeps as much again: empty pockets make dull raids.</summary>
internal sealed class BuildingHabit : Feature, IHabit
{
    public int Weight => 6;

    public void Act(Player person)
    {
        var islands = Get<Islands>();
        long PriceOf(int slot) => Get<IslandTables>().Price(person.Island, slot);
        int[] open = [.. Enumerable.Range(0, person.Island.Buildings.Count).Where(slot => islands.CanGrow(person, slot)).OrderBy(PriceOf)];
        if (open.Length > 0 && person.Money >= 2 * PriceOf(open[0])) islands.TryBuild(person, open[0]);

        // Arriving with nothing built, they would be no target at all.
        if (islands.TryMoveOn(person) != null) islands.TryBuild(person, 0);
    }
}
