using System.Text.Json.Serialization;

namespace Tidewarden.Server;

/// <summary>Where an entrance stands. The numbers go to the client.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<ActivityPlace>))]
internal enum ActivityPlace { TopLeft = 1, TopRight = 2, BottomRight = 3, BottomLeft = 4, Panel = 5, Tasks = 6, Build = 8 }

/// <summary>A row of the table "Activities", which explains its columns.</summary>
internal sealed record ActivityRow(
    string Id, ActivityPlace[] Places, int Priority, int Jump, int From, int To, double[] Starts, double[] Days, int[] Sids, string[] Modes,
    double Ahead, double After, bool Offer)
{
    public const long Cycle = 21L * ServerClock.SecondsADay;

    /// <summary>It is always on.</summary>
    public bool IsStanding => Starts.Length == 0;

    public static long Seconds(double days) => (long)Math.Round(days * ServerClock.SecondsADay);

    /// <summary>When the cycle began in which that time lies. The first began on the clock's first Monday.</summary>
    public static long CycleStart(long time, ServerClock clock)
    {
        long firstCycle = clock.StartOfDay(ServerClock.FirstDay(DayOfWeek.Monday));
        return time - (time - firstCycle) % Cycle;
    }

    public bool IsForIsland(int island) => island >= From && !IsBehind(island);

    /// <summary>The player has sailed past its last island.</summary>
    public bool IsBehind(int island) => To != 0 && island > To;

    /// <summary>The calendar's first stretch for it that begins after one time and ends after another. A standing row has only one.</summary>
    /// <returns>With the stretch's place in the cycle, from 0.</returns>
    public (long Start, long End, int Turn)? Slot(long beginsAfter, long endsAfter, ServerClock clock)
    {
        if (IsStanding) return beginsAfter < 0 ? (0, ActivityRun.Never, 0) : null;
        for (long cycle = CycleStart(endsAfter, clock) - Cycle; ; cycle += Cycle)
        {
            for (int turn = 0; turn < Starts.Length; turn++)
            {
                long start = cycle + Seconds(Starts[turn]), end = start + Seconds(Days[turn % Days.Length]);
                if (start > beginsAfter && end > endsAfter) return (start, end, turn);
            }
        }
    }

    /// <summary>The variants are taken in turn, a run each. With one for each stretch of the calendar, every stretch has its own.</summary>
    /// <param name="turn">The stretch's place in the cycle; null for a run outside the calendar.</param>
    public ActivityRun Run(int number, long start, long end, int? turn = null)
    {
        int variant = Sids.Length == Starts.Length && turn is { } place ? place : number - 1;
        int sid = Sids.Length == 0 ? 0 : Sids[variant % Sids.Length];
        string mode = Modes.Length == 0 ? "" : Modes[(number - 1) % Modes.Length];
        return new ActivityRun(Id, number, start, end, sid, mode);
    }
}
