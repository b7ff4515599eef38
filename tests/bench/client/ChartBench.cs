using System.Diagnostics;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The sea chart while it is dragged up and down over three pages, with friends on it.</summary>
public static class ChartBench
{
    private const int Frames = 600;

    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        using var play = new PlaySession();
        foreach (string command in (string[])["island 13", "friends-on 11 3", "friends-on 12 2"])
            play.Server.Control.Run(command);
        play.SignIn().OpenChart().Seconds(5);

        var times = new double[Frames];
        for (int frame = -Frames / 4; frame < Frames; frame++)
        {
            Input.FeedPointer(new Vector2(320, 569 + 500 * MathF.Sin(frame / 20f)), held: true);
            long start = Stopwatch.GetTimestamp();
            GameWindow.Frame(1f / Time.FrameRate);
            times[Math.Max(frame, 0)] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        Array.Sort(times);
        Console.WriteLine($"dragging the chart: {times[Frames / 2]:0.0} ms a frame, 99 of 100 within {times[Frames * 99 / 100]:0.0} ms");
    }
}
