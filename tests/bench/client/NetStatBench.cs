using System.Diagnostics;
using Quorvel;
using Tidewarden.Client;
using Tidewarden.Server;

namespace Tidewarden.Bench;

/// <summary>What the network statistics cost the main thread: at the start, in frames of real time, and at rest. Run it alone, cold.</summary>
internal static class NetStatBench
{
    public static void Run()
    {
        using GameServer server = GameServer.Start(ServerOptions.ForTests());
        World.Reset();
        GameSettings.Instance.PlatformServiceAddress = server.Address + "api";

        // The game has used the settings, the device's facts and the web before it starts the statistics, so their first use is not measured.
        Prefs.SetString("bench", Device.Facts.Model + Global.Version);
        Routine warmUp = Routines.RunKept(new[] { WebRequest.Get(server.Address).Send() }.GetEnumerator());
        while (!warmUp.IsDone) World.Step();

        long start = Stopwatch.GetTimestamp();
        QuorvelNetworkReporter.Instance.AddQuorvelNetStatPlugin();
        QuorvelNetworkReporter.Instance.StartQuorvelNetReport();
        Console.WriteLine($"adding and starting: {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F1} ms");
        double[] frames = [.. Enumerable.Range(0, 135).Select(_ => TimedFrame())];
        if (!NetStatSessionMgr.Instance.isLoggedIn)
            throw new InvalidOperationException("The library has not logged in.");
        Console.WriteLine($"first 3 s (verification, login, headers, a probe): {frames.Sum():F1} ms in all, longest frame {frames.Max():F1} ms");

        const int passes = 100_000;
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        start = Stopwatch.GetTimestamp();
        for (int i = 0; i < passes; i++) QuorvelContext.Instance.Update();
        TimeSpan took = Stopwatch.GetElapsedTime(start);
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine($"at rest: {took.TotalMicroseconds / passes:F2} µs a frame, {bytes} bytes in {passes} frames");
        World.Reset();
    }

    private static double TimedFrame()
    {
        Thread.Sleep(1000 / Time.FrameRate);
        long start = Stopwatch.GetTimestamp();
        World.Step();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }
}
