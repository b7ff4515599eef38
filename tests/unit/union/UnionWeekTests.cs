namespace Tidewarden.UnitTests;

public sealed class UnionWeekTests : WorldTest
{
    [Fact]
    public void A_week_in_which_the_year_changes_is_one_week()
    {
        string[] weeks = [.. Enumerable.Range(0, 15).Select(day =>
        {
            World.Reset(new SteppedClock(new DateTimeOffset(2026, 12, 20, 12, 0, 0, TimeSpan.Zero).AddDays(day)));
            return UnionManager.Instance.WeekOfYear;
        })];
        Assert.Equal([7, 7, 1], weeks.GroupBy(week => week).Select(week => week.Count()));
    }
}
