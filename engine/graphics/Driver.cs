using System.Diagnostics;

namespace Tidewarden.Engine;

/// <summary>What has been handed to the graphics driver since the start. A bench reads it before and after.</summary>
public static class Driver
{
    public static long Quads { get; internal set; }

    public static long DrawCalls { get; internal set; }

    /// <summary>Spent in calls that draw, clear or show. On software graphics that is most of a frame.</summary>
    public static TimeSpan Time { get; private set; }

    /// <summary>The part of <see cref="Time"/> spent waiting for the display: for the window to draw on, and for a frame to be shown.</summary>
    public static TimeSpan DisplayTime { get; private set; }

    /// <summary>Counts the time until the end of the <c>using</c>.</summary>
    internal static Visit Enter(bool display = false) => new(Stopwatch.GetTimestamp(), display);

    internal readonly struct Visit(long start, bool display) : IDisposable
    {
        public void Dispose()
        {
            TimeSpan spent = Stopwatch.GetElapsedTime(start);
            Time += spent;
            if (display) DisplayTime += spent;
        }
    }
}
