using System.Diagnostics;
using Tidewarden.Server;
using Tidewarden.UnitTests;

namespace Tidewarden.Bench;

internal static class ServerStart
{
    public static void Run()
    {
        List<double> fresh = [], again = [], inProcess = [];
        for (int i = 0; i < 9; i++)
        {
            using var server = new ServerProcess();
            fresh.Add(server.StartTime.TotalMilliseconds);
            server.Kill();
            server.Start();
            again.Add(server.StartTime.TotalMilliseconds);
        }

        for (int i = 0; i < 101; i++)
        {
            long start = Stopwatch.GetTimestamp();
            GameServer.Start(ServerOptions.ForTests()).Dispose();
            inProcess.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        Console.WriteLine("wanted: under 500 ms");
        Console.WriteLine($"until the program listens: {Median(fresh):F0} ms with a new data folder, {Median(again):F0} ms after a kill");
        Console.WriteLine($"in a test's process, start and stop: {Median(inProcess):F1} ms");
    }

    private static double Median(List<double> times) => times.Order().ElementAt(times.Count / 2);
}
