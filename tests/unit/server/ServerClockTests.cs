using Tidewarden.Server;

namespace Tidewarden.UnitTests;

public sealed class ServerClockTests
{
    // The 4th of January 2026 was a Sunday.
    [Theory]
    [InlineData("2026-01-03T23:59:59", 0, DayOfWeek.Saturday, 0, 0)]
    [InlineData("2026-01-04T00:00:00", 0, DayOfWeek.Sunday, 0, 1)]
    [InlineData("2026-01-05T00:00:00", 0, DayOfWeek.Monday, 1, 1)]
    [InlineData("2026-01-04T23:30:00", 1, DayOfWeek.Monday, 1, 1)]
    [InlineData("2026-01-11T12:00:00", 0, DayOfWeek.Sunday, 1, 2)]
    public void Weeks_begin_on_the_weekday_asked_for_in_the_servers_zone(string time, int zone, DayOfWeek weekday, int fromMonday, int fromSunday)
    {
        DateTime now = DateTime.Parse(time + "Z").ToUniversalTime();
        var clock = new ServerClock(() => now, zone);
        var first = new ServerClock(() => new DateTime(2026, 1, 3, 12, 0, 0, DateTimeKind.Utc), zone);
        Assert.Equal(weekday, clock.Weekday);
        Assert.Equal(fromMonday, clock.Week() - first.Week());
        Assert.Equal(fromSunday, clock.Week(DayOfWeek.Sunday) - first.Week(DayOfWeek.Sunday));
        Assert.InRange(clock.Now - clock.StartOfWeek(), 0, 7 * ServerClock.SecondsADay - 1);
        Assert.Equal(DayOfWeek.Monday, ServerClock.WeekdayOf(clock.DayOf(clock.StartOfWeek())));
    }
}
