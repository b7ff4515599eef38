using System.Diagnostics;
using Tidewarden.Client;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>What one request to the real server costs the main thread: sending it, and decoding its reply.</summary>
internal static class RequestBench
{
    private const int Requests = 1000;

    public static void Run()
    {
        Console.WriteLine("wanted: under 0.2 ms");
        foreach (bool encrypt in (bool[])[false, true])
        {
            using var play = new PlaySession();
            play.ServerOptions = play.ServerOptions with { Encrypt = encrypt };
            play.SignIn();
            double[] costs = [.. Enumerable.Range(0, Requests).Select(_ => Measure()).Order()];
            Console.WriteLine($"{URLs.GameUpdate}, {(encrypt ? "encrypted" : "plain")}: "
                + $"median {costs[Requests / 2]:F3} ms, 95% {costs[Requests * 95 / 100]:F3} ms");
        }
    }

    private static double Measure()
    {
        long start = Stopwatch.GetTimestamp();
        HTTPOperation request = HTTP.Submit(URLs.GameUpdate);
        TimeSpan cost = Stopwatch.GetElapsedTime(start);
        bool done = false;
        while (!done)
        {
            World.Step(); // waits for the transfer, as a real frame does not
            start = Stopwatch.GetTimestamp();
            done = request.IsDone;
            cost += Stopwatch.GetElapsedTime(start);
        }

        return request.GetJsonData().GetRequestRet() == 0 ? cost.TotalMilliseconds : throw new InvalidOperationException("The request failed");
    }
}
