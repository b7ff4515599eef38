namespace Tidewarden.Client;

/// <summary>One way for the wheel to come to rest.</summary>
public sealed class SlowdownType
{
    public static readonly SlowdownType Normal = new("slowDown", 1.85f, 1.1f);

    /// <summary>Goes a little too far, and rolls back.</summary>
    public static readonly SlowdownType Rollback = new("slowDownRb", 2.55f, 1.6f);

    /// <summary>All but stops on the sector before, and creeps over the line.</summary>
    public static readonly SlowdownType SlideSlowDown = new("slowDownSlide", 4.15f, 2.4f);

    private readonly string _curve;
    private readonly float _seconds;
    private readonly float _fastSeconds;

    private SlowdownType(string curve, float seconds, float fastSeconds)
    {
        _curve = curve;
        _seconds = seconds;
        _fastSeconds = fastSeconds;
    }

    /// <summary>The two that tease are kept mostly for the results that are worth it.</summary>
    /// <param name="roll">From 0 to 1.</param>
    public static SlowdownType Choose(float roll, bool isSpecialItem, bool isAutoPlay)
    {
        (float rollback, float slide) = isSpecialItem ? (0.15f, 0.3f) : (0.035f, 0.07f);
        return roll < rollback && !isAutoPlay ? Rollback
            : roll < slide ? SlideSlowDown
            : Normal;
    }

    public float GetSlowTime(bool isFastMode) => isFastMode ? _fastSeconds : _seconds;

    public string GetSlowdownCurveName() => _curve;
}
