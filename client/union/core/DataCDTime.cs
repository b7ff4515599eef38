namespace Tidewarden.Client;

/// <summary>Counts down to a moment, which summer time or a journey does not move. Until it is given seconds, it has ended.</summary>
public sealed class DataCDTime
{
    /// <summary>The seconds that were given last.</summary>
    public int remTime { get; private set; }

    public DateTime EndTime { get; private set; } = Clock.UtcNow;

    /// <summary>Whole seconds, never negative.</summary>
    public int RemainTime
    {
        get => (int)Math.Max(0, (EndTime - Clock.UtcNow).TotalSeconds);
        set
        {
            remTime = value;
            EndTime = Clock.UtcNow.AddSeconds(value);
        }
    }

    /// <summary>The days left, rounded up; never negative.</summary>
    public int RemainTimeDay => (int)Math.Max(0, Math.Ceiling((EndTime - Clock.UtcNow).TotalDays));
}
