namespace Tidewarden.UnitTests;

public sealed class EnergyOverSleepTests : WorldTest
{
    [Fact]
    public void The_next_energy_is_due_after_the_computer_has_slept()
    {
        var clock = new SleepyClock();
        World.Reset(clock);
        var data = new WheelData { NextEnergyTime = 300 };
        clock.Slept = TimeSpan.FromMinutes(2);
        Assert.Equal(180, data.NextEnergyTime);
        clock.Slept = TimeSpan.FromHours(8);
        Assert.Equal(0, data.NextEnergyTime);
    }

    /// <summary>As on most systems, a sleep does not count as uptime.</summary>
    private sealed class SleepyClock : TimeProvider
    {
        public TimeSpan Slept { get; set; }

        public override DateTimeOffset GetUtcNow() => new DateTimeOffset(2026, 6, 1, 12, 0, 0, TimeSpan.Zero) + Slept;

        public override long GetTimestamp() => 0;
    }
}
