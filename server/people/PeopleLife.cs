namespace Tidewarden.Server;

/// <summary>Lets the made-up players act, one deed at a time, at the pace of <see cref="ServerOptions.PeoplePace"/>.</summary>
internal sealed class PeopleLife : Feature, IListener<TimePassed>
{
    // After a long absence the world has moved on, but the player is not left behind, and the login does not wait.
    private const int MostDeedsAtOnce = 200;

    private int? _pace;

    public void On(TimePassed news)
    {
        int pace = _pace ?? Game.Options.PeoplePace;
        if (pace == 0) return;
        var life = Shared.Get<LifeState>();
        long now = Clock.Now;
        if (life.LivedUntil == 0 || life.LivedUntil > now) life.LivedUntil = now;
        long due = (now - life.LivedUntil) / pace;
        life.LivedUntil += due * pace;
        Live((int)Math.Min(due, MostDeedsAtOnce));
    }

    [Command("live", "has made-up players do so many deeds now, all of one habit if it is named (building)")]
    public void Live(int deeds, string habit = "")
    {
        if (deeds <= 0) return;
        IHabit[] habits = [.. Game.All<IHabit>().Where(one => one.GetType().Name.StartsWith(habit, StringComparison.OrdinalIgnoreCase))];
        if (habits.Length == 0) throw new ControlException($"There is no habit \"{habit}\".");
        int[] people = [.. Players.Cards.Where(card => card.IsMadeUp).Select(card => card.Uid)];
        for (int i = 0; i < deeds && people.Length > 0; i++)
        {
            Player person = Players.Get(Dice.Pick(people));
            person.SignedInAt = Clock.Now;
            Dice.Pick(habits, one => one.Weight).Act(person);
        }
    }

    [Command("people-pace", "seconds between deeds of the made-up players; 0 keeps them still")]
    public void SetPace(int seconds)
    {
        _pace = Math.Max(0, seconds);
        Shared.Get<LifeState>().LivedUntil = Clock.Now;
    }

    [Saved("peopleLife")]
    private sealed class LifeState
    {
        public long LivedUntil { get; set; }
    }
}
