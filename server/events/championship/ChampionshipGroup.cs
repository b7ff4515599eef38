namespace Tidewarden.Server;

/// <summary>A made-up competitor. The score follows from the clock, so it also grows while nobody looks.</summary>
/// <param name="Since">When they scored their first point, some hours before the player did.</param>
internal sealed record ChampionshipRival(int Uid, int PointsADay, long Since)
{
    public int ScoreAt(long time) => (int)(Math.Max(0, time - Since) * PointsADay / ServerClock.SecondsADay);
}

/// <summary>One player's part in one run, with the others of the group.</summary>
[Saved("championship")]
internal sealed class ChampionshipGroup : RunState
{
    /// <summary>When it was to end as the player entered.</summary>
    public long End { get; set; }

    /// <summary>It has stages.</summary>
    public bool HasStages { get; set; }

    public int Score { get; set; }

    /// <summary>The stages whose boxes were opened, from 1.</summary>
    public SortedSet<int> Opened { get; set; } = [];

    /// <summary>The final reward was claimed, or there was none and the player has seen the result.</summary>
    public bool IsDone { get; set; } = true;

    public List<ChampionshipRival> Rivals { get; set; } = [];

    /// <summary>A tie is the player's.</summary>
    public int RankAt(long time) => 1 + Rivals.Count(rival => rival.ScoreAt(time) > Score);
}
