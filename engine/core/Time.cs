namespace Tidewarden.Engine;

/// <summary>The game's own time: it moves only by frames.</summary>
public static class Time
{
    /// <summary>The seconds of one step of physical bodies.</summary>
    public const float FixedDelta = 0.02f;

    private const int DefaultFrameRate = 45, HurryFactor = 8;

    private static bool s_hurries;

    public static int FrameRate { get; set; } = DefaultFrameRate;

    /// <summary>How fast game seconds pass; 1 is as fast as real ones.</summary>
    public static float Scale { get; set; } = 1;

    public static int Frame { get; private set; }

    /// <summary>Game seconds since the start, as of the beginning of this frame.</summary>
    public static float Now => (float)ExactNow;

    /// <summary><see cref="Now"/> without the rounding that shows after some hours.</summary>
    public static double ExactNow { get; private set; }

    /// <summary>Game seconds since the frame before.</summary>
    public static float Delta { get; private set; }

    public static float UnscaledDelta { get; private set; }

    /// <summary>Whether a moment has come. Forgives rounding, so that one second is 45 frames and never 46.</summary>
    public static bool Reached(double moment) => ExactNow >= moment - 1e-4;

    /// <summary>
    /// Makes the next frame eight times as long in game seconds, for somebody who waits for a show to end. It counts for that one frame, so
    /// call it in each.
    /// </summary>
    public static void Hurry() => s_hurries = true;

    internal static void Advance(float seconds)
    {
        Frame++;
        UnscaledDelta = seconds;
        Delta = seconds * Scale * (s_hurries ? HurryFactor : 1);
        ExactNow += Delta;
        s_hurries = false;
    }

    internal static void Reset()
    {
        FrameRate = DefaultFrameRate;
        Scale = 1;
        Frame = 0;
        ExactNow = 0;
        Delta = 0;
        UnscaledDelta = 0;
        s_hurries = false;
    }
}
