using System.Diagnostics;
using Tidewarden.UnitTests;
using Tidewarden.Wire;

namespace Tidewarden.Bench;

/// <summary>Like <see cref="ServerAnswers"/>, shorter, with every function unlocked and every event running.</summary>
internal static class ServerBusy
{
    private const int WarmUp = 3_000, Measured = 5_000;

    public static void Run()
    {
        using var server = new ServerProcess();
        using var client = new ScriptedClient(server.Address);
        client.SignInAsGuest();
        FullScreenBench.StartAllEvents(server.Control);
        foreach (string command in (string[])["unlock all", "guides-seen all", "befriend 8"]) server.Control(command);
        List<double> times = [];
        var mix = new RequestMix(line => server.Control(line));
        for (int i = 0; i < WarmUp + Measured; i++)
        {
            (string path, Form form) = mix.Next();
            long start = Stopwatch.GetTimestamp();
            int code = (int)client.Post(path, form)["ret"]!;
            if (i >= WarmUp) times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            if (code != 0) throw new InvalidOperationException($"{path} was refused with {code}.");
        }

        times.Sort();
        Console.WriteLine($"median {times[Measured / 2]:0.00} ms, 99 of 100 under {times[Measured * 99 / 100]:0.0} ms");
        Figures.Row("a request to the server, with every event running", $"{times[Measured / 2]:0.0} ms", "1 ms");
    }
}
