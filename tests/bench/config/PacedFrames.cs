using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Tidewarden.Bench;

internal static class PacedFrames
{
    /// <summary>The milliseconds from when each frame so far was due until it was over, including the wait for the display.</summary>
    public static List<double> Whole { get; } = [];

    /// <summary>
    /// Runs a routine to its end as the window's loop would. Returns, in milliseconds, how long after it was due each frame was ready:
    /// a late start counts, waiting for the display does not.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)] // or its loop would be compiled anew in the middle of a frame
    public static List<double> Play(IEnumerator steps, Action frame)
    {
        List<double> frames = [];
        long due = Stopwatch.GetTimestamp();
        Routine? routine = null;
        while (routine is not { IsDone: true })
        {
            long start = Stopwatch.GetTimestamp();
            TimeSpan display = Driver.DisplayTime;
            routine ??= Routines.RunKept(steps);
            frame();
            Whole.Add(Stopwatch.GetElapsedTime(due).TotalMilliseconds);
            frames.Add(Whole[^1] - (Driver.DisplayTime - display).TotalMilliseconds);
            if (routine.Failed) throw new InvalidOperationException("What was to be measured has failed");

            due = Math.Max(start + Stopwatch.Frequency / Time.FrameRate, Stopwatch.GetTimestamp());
            Memory.Tidy();
            Thread.Sleep(Math.Max(0, (int)-Stopwatch.GetElapsedTime(due).TotalMilliseconds - 1));
            while (Stopwatch.GetTimestamp() < due) Thread.SpinWait(100);
        }

        return frames;
    }
}
