using System.Globalization;

namespace Tidewarden.Server;

/// <summary>The one clock of the server. Times are Unix seconds.</summary>
internal sealed class ServerClock(Func<DateTime> utcNow, int timeZone)
{
    public const int SecondsADay = 86_400;
    public const int DaysAWeek = 7;
    public const string StampKey = "_t";

    private const int DayZero = (int)DayOfWeek.Thursday;

    private long _aheadTicks;
    private long _lastStamp;

    public long Now => Microseconds / 1_000_000;

    public long Microseconds => (utcNow().Ticks + Volatile.Read(ref _aheadTicks) - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMicrosecond;

    /// <summary>The number of the day in the server's zone.</summary>
    public int Today => DayOf(Now);

    public DayOfWeek Weekday => WeekdayOf(Today);

    public int DayOf(long time) => (int)((time + timeZone * 3600L) / SecondsADay);

    public long StartOfDay(int day) => (long)day * SecondsADay - timeZone * 3600L;

    public static DayOfWeek WeekdayOf(int day) => (DayOfWeek)((day + DayZero) % DaysAWeek);

    /// <summary>The number of the first such day, from 0.</summary>
    public static int FirstDay(DayOfWeek weekday) => ((int)weekday + DaysAWeek - DayZero) % DaysAWeek;

    /// <summary>The number of the week, which grows by one on each such day.</summary>
    public int Week(DayOfWeek beginsOn = DayOfWeek.Monday) => (Today + DaysAWeek - FirstDay(beginsOn)) / DaysAWeek;

    /// <summary>When the present week began.</summary>
    public long StartOfWeek(DayOfWeek beginsOn = DayOfWeek.Monday) => StartOfDay((Week(beginsOn) - 1) * DaysAWeek + FirstDay(beginsOn));

    /// <summary>Reads a table's time, "yyyyMMdd HH:mm:ss" in the server's zone.</summary>
    public long? Parse(string time) =>
        DateTime.TryParseExact(time, "yyyyMMdd HH:mm:ss", CultureInfo.InvariantCulture, DateTimeStyles.None, out DateTime parsed)
            ? (long)(parsed - DateTime.UnixEpoch).TotalSeconds - timeZone * 3600L
            : null;

    /// <summary>The time of a reply, a push or a reward. Each is later than the one before, as the client orders totals by it.</summary>
    public decimal NextStamp()
    {
        _lastStamp = Math.Max(_lastStamp + 1, Microseconds);
        return _lastStamp * 0.000001m;
    }

    public void Advance(TimeSpan by) => Interlocked.Add(ref _aheadTicks, by.Ticks);
}
