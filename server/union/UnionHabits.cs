namespace Tidewarden.Server;

/// <summary>Signs in to the union.</summary>
internal sealed class UnionSigningHabit : Feature, IHabit
{
    public double TimesADay => 1.4;

    public void Act(Player person)
    {
        if (Get<Unions>().Of(person) is { } union) Get<UnionContributions>().TrySign(person, union);
    }
}

/// <summary>Leaves the union, or looks for one. Some always stay free, and no crew shrinks away.</summary>
internal sealed class UnionWanderingHabit : Feature, IHabit
{
    public double TimesADay => 0.06;

    public void Act(Player person)
    {
        var rules = Get<UnionRules>();
        int free = Get<UnionCrews>().Free().Length, wanted = Players.Cards.Count(card => card.IsMadeUp) * rules.FreePeople / 100;
        if (Get<Unions>().Of(person) is { } union)
        {
            if (free < wanted && union.Members.Count > rules.SmallestCrew && union.Member(person.Uid)!.Position == UnionPosition.Member)
                Get<UnionOffices>().Leave(union, person);
        }
        else if (free > wanted / 2 && Get<Unions>().All().FindAll(union => !rules.IsFull(union)) is { Count: > 0 } open)
        {
            Get<UnionApplications>().Apply(person, Dice.Pick(open));
        }
    }
}
