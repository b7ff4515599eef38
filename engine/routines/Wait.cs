namespace Tidewarden.Engine;

internal enum ResumePoint { Frame, FixedStep, EndOfFrame }

/// <summary>What a routine yields, besides null (the next frame), another routine's steps, and any <see cref="IOperation"/>.</summary>
public sealed class Wait
{
    private const int MostCached = 1024;

    public static readonly Wait EndOfFrame = new(ResumePoint.EndOfFrame, 0);
    public static readonly Wait FixedStep = new(ResumePoint.FixedStep, 0);

    private static readonly Dictionary<float, Wait> Cached = [];

    private Wait(ResumePoint point, float seconds) => (Point, Length) = (point, seconds);

    internal ResumePoint Point { get; }

    internal float Length { get; }

    /// <summary>Game seconds, and one frame at least.</summary>
    public static Wait Seconds(float seconds)
    {
        if (Cached.TryGetValue(seconds, out Wait? wait)) return wait;
        if (Cached.Count == MostCached) Cached.Clear(); // random lengths would fill it for ever
        return Cached[seconds] = new Wait(ResumePoint.Frame, seconds);
    }

    /// <summary>Seconds of the device's clock, whatever the scale of game time.</summary>
    public static IOperation RealSeconds(double seconds)
    {
        double end = Clock.Uptime + seconds;
        return Until(() => Clock.Uptime >= end);
    }

    public static IOperation Frames(int count)
    {
        int end = Time.Frame + count;
        return Until(() => Time.Frame >= end);
    }

    public static IOperation Until(Func<bool> condition) => new Condition(condition, wanted: true);

    public static IOperation While(Func<bool> condition) => new Condition(condition, wanted: false);

    [WarmUp]
    private static void WarmUp() => new Dictionary<float, Wait> { [0] = EndOfFrame }.TryGetValue(1, out _);

    private sealed class Condition(Func<bool> ask, bool wanted) : IOperation
    {
        public bool IsDone => ask() == wanted;
    }
}
