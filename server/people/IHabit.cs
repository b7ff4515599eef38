namespace Tidewarden.Server;

/// <summary>Something that made-up players do now and then. A feature brings its own: attacking, sending gifts, chatting.</summary>
internal interface IHabit
{
    /// <summary>How often, against the other habits. Spinning has 10.</summary>
    int Weight { get; }

    /// <summary>May do nothing, when there is no occasion.</summary>
    void Act(Player person);
}
