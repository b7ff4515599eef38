namespace Tidewarden.UnitTests;

public sealed class EnergyOverSleepTests : WorldTest
{
    private readonly OddClock _clock = new();

    public EnergyOverSleepTests() => World.Reset(_clock);

    [Fact]
    public void The_next_energy_is_due_after_the_computer_has_slept()
    {
        var data = new WheelData { NextEnergyTime = 300 };
        _clock.MovedOn = TimeSpan.FromMinutes(2);
        Assert.Equal(180, data.NextEnergyTime);
        _clock.MovedOn = TimeSpan.FromHours(8);
        Assert.Equal(0, data.NextEnergyTime);
    }

    [Fact]
    public void The_next_energy_comes_in_time_when_the_clock_is_set_back()
    {
        var data = new WheelData { NextEnergyTime = 300 };
        _clock.MovedOn = TimeSpan.FromHours(-8);
        _clock.Uptime = TimeSpan.FromMinutes(2);
        Assert.Equal(180, data.NextEnergyTime);
    }

    /// <summary>Its date moves without its uptime, as after a sleep on most systems, or when somebody sets it.</summary>
    private sealed class OddClock : TimeProvider
    {
        public TimeSpan MovedOn { get; set; }

        public TimeSpan Uptime { get; set; }

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override DateTimeOffset GetUtcNow() => new DateTimeOffset(2026, 6, 1, 12, 0, 0, TimeSpan.Zero) + MovedOn;

        public override long GetTimestamp() => Uptime.Ticks;
    }
}
