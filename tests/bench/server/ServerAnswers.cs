using Tidewarden.UnitTests;

namespace Tidewarden.Bench;

/// <summary>One player's requests, one after the other, to a server in a process of its own with its database on disk.</summary>
internal static class ServerAnswers
{
    private const int WarmUp = 5_000;
    private const int Measured = 20_000;

    public static void Run()
    {
        Console.WriteLine("wanted: 2,000 requests a second, median under 1 ms, 99 of 100 under 5 ms, 100 MB");
        Measure(encrypt: false);
        Measure(encrypt: true);
    }

    private static void Measure(bool encrypt)
    {
        using var server = encrypt ? new ServerProcess("--encrypt") : new ServerProcess();
        using var client = new ScriptedClient(server.Address, encrypt);
        client.SignInAsGuest();
        var mix = new RequestMix(client, line => server.Control(line));
        mix.Send(WarmUp);
        TimeSpan warm = server.ProcessorTime;
        double[] times = mix.Send(Measured);
        Console.WriteLine($"{(encrypt ? "encrypted" : "plain"),-9}: {Measured / times.Sum() * 1000:N0} a second, "
            + $"median {times[Measured / 2]:F2} ms, 99 of 100 under {times[Measured * 99 / 100]:F2} ms, "
            + $"{(server.ProcessorTime - warm).TotalMilliseconds / Measured:F2} ms of processor each, {server.PeakMemory >> 20} MB");
    }
}
