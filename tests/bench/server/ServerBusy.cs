using Tidewarden.UnitTests;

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
        var mix = new RequestMix(client, line => server.Control(line));
        mix.Send(WarmUp);
        double[] times = mix.Send(Measured);
        Console.WriteLine($"median {times[Measured / 2]:0.00} ms, 99 of 100 under {times[Measured * 99 / 100]:0.0} ms");
        Figures.Row("a request to the server, with every event running", $"{times[Measured / 2]:0.0} ms", "1 ms");
    }
}
