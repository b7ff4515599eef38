namespace Tidewarden.Server;

/// <summary>A few spins, of which only the coins and shields count: rounds against others are habits of their own.</summary>
/// <remarks>Each raises <see cref="Spun"/> with its sector's type, so that events can score it; no round is open then.</remarks>
internal sealed class SpinningHabit : Feature, IHabit
{
    public double TimesADay => 36;

    public void Act(Player person)
    {
        var wheel = Get<Spins>();
        for (int spins = Dice.Between(2, 8); spins > 0; spins--)
        {
            int index = wheel.Draw(person);
            ZhuanPanShowItem sector = wheel.SectorsOf(person)[index];
            var data = new JsonObject { ["rewardId"] = index + 1, ["multiple"] = 1 };
            if (sector.Key is "money" or Jackpots.Kind) Rewards.Add(person, Prop.Money, sector.Value);
            if (sector.Key == Jackpots.Kind) data.With(new { subRewardType = Prop.Money, rewardVal = sector.Value });
            if (sector.Key == "shield") Get<ShieldSector>().Pay(new Spin(person, sector.Key, sector.Value, 1, data));
            Raise(new Spun(person, sector.Key, 1, data));
        }
    }
}

/// <summary>
/// Mends what was hit, which costs them nothing: others are to find an island there. Else buys the cheapest level by the same rules as anybody,
/// but keeps as much again: empty pockets make dull raids.
/// </summary>
internal sealed class BuildingHabit : Feature, IHabit
{
    public double TimesADay => 22;

    public void Act(Player person)
    {
        var islands = Get<Islands>();
        long PriceOf(int slot) => Get<IslandTables>().Price(person.Island, slot);
        if (person.Island.Buildings.FindIndex(building => building.IsHit) is >= 0 and var hit && islands.CanGrow(person, hit))
        {
            islands.Grow(person, hit, price: 0);
            return;
        }

        int[] open = [.. Enumerable.Range(0, person.Island.Buildings.Count).Where(slot => islands.CanGrow(person, slot)).OrderBy(PriceOf)];
        if (open.Length > 0 && person.Money >= 2 * PriceOf(open[0])) islands.TryBuild(person, open[0]);

        // Arriving with nothing built, they would be no target at all.
        if (islands.TryMoveOn(person) != null) islands.TryBuild(person, 0);
    }
}

/// <summary>Now and then somebody stays away for days; about one in eight is away at any time.</summary>
internal sealed class LeavingHabit : Feature, IHabit
{
    private const int PercentAway = 12;
    private const int LongestDays = 14;

    public double TimesADay => 1 / 60.0;

    public void Act(Player person) => person.AwayUntil = Clock.Moment + Days(Dice);

    [Seed("absences")]
    public void SendSomeAway(Dice dice)
    {
        foreach (int uid in Get<PeopleLife>().Present().Where(_ => dice.Percent(PercentAway)))
        {
            Player person = Players.Get(uid);
            person.SignedInAt = Clock.Now - Days(dice);
            person.CreatedAt = Math.Min(person.CreatedAt, person.SignedInAt - ServerClock.SecondsADay);
            person.AwayUntil = Clock.Now + Days(dice);
        }
    }

    private static int Days(Dice dice) => dice.Between(2 * ServerClock.SecondsADay, LongestDays * ServerClock.SecondsADay);
}
