namespace Tidewarden.Server;

/// <summary>The made-up players withdraw too, so tiers run out in the course of a day.</summary>
internal sealed class CashOutPeople : Feature, IHabit
{
    public double TimesADay => 0.8;

    /// <summary>Takes a place in a tier. Each tier comes up about as often as there are places in it.</summary>
    public void Act(Player person)
    {
        EarningOnlineWithdrawNewConfig[] limited = [.. new CashOutTables(Tables, person.Country).Tiers.Where(tier => tier.TotalApplyNum > 0)];
        if (limited.Length > 0 && Get<ActivityCalendar>().Current(CashOuts.Id) is not null)
            Get<CashOuts>().TakeByOther(Dice.Pick(limited, tier => tier.TotalApplyNum).Sort);
    }
}
