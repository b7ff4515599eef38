using System.Diagnostics;

namespace Tidewarden.Engine;

/// <summary>What has been handed to the graphics driver since the start. A bench reads it before and after.</summary>
public static class Driver
{
    public static long Quads { get; internal set; }

    public static long DrawCalls { get; internal set; }

    /// <summary>Spent in calls that draw, clear or show. On software graphics that is most of a frame.</summary>
    public static TimeSpan Time { get; private set; }

    /// <summary>Counts the time until the end of the <c>using</c>.</summary>
    internal static Visit Enter() => new(Stopwatch.GetTimestamp());

    internal readonly struct Visit(long start) : IDisposable
    {
        public void Dispose() => Time += Stopwatch.GetElapsedTime(start);
    }
}
