using System.Text.Json.Nodes;
using Tidewarden.Server;
using Tidewarden.UnitTests;
using Tidewarden.Wire;

namespace Tidewarden.Bench;

/// <summary>Players fresh from the tutorial spin until their energy is gone, on a clock that stands still, and then build all they can.</summary>
internal static class ServerEconomy
{
    private const int Players = 100, TutorialLevels = 5;

    public static void Run()
    {
        Console.WriteLine("wanted: about 50 spins, and the first island in one sitting");
        ServerOptions options = ServerOptions.ForTests(seed: 11, () => new DateTime(2026, 3, 2, 12, 0, 0, DateTimeKind.Utc));
        using var server = GameServer.Start(options with { Tutorial = true });
        using var client = new ScriptedClient(server.Address);
        foreach (int bet in new[] { 1, 3 })
        {
            List<int> spins = [], levels = [];
            for (int i = 0; i < Players; i++)
            {
                client.SignInAsGuest($"{bet}-{i}");
                spins.Add(SpinAll(client, bet, FinishTutorial(client)));
                levels.Add(TutorialLevels + Enumerable.Range(0, 25).Count(step =>
                    (int)client.Post("userplanet/buy/", new Form { ["id"] = step % 5 + 1, ["index"] = step / 5 + 1 })["ret"]! == 0));
            }

            spins.Sort();
            Console.WriteLine($"bet x{bet}: {spins.Average():F1} spins (9 of 10 players from {spins[Players / 20]} to {spins[Players * 19 / 20]}); "
                + $"{levels.Count(built => built == 25) * 100.0 / Players:F1} % finish the island, "
                + $"the unluckiest builds {levels.Min()} of 25 levels");
        }
    }

    /// <summary>Reports the tutorial as finished, and returns the energy. The server cuts the amounts down to what the tutorial gives.</summary>
    private static int FinishTutorial(ScriptedClient client) => (int)client.Post("guide/process/", new Form
    {
        ["money"] = int.MaxValue, ["tili"] = int.MaxValue, ["shield"] = 1, ["planetId"] = 1, ["planetInfo"] = "1_1_0,2_1_0,3_2_0,4_1_0",
    })["data"]!["tili"]!;

    private static int SpinAll(ScriptedClient client, int bet, int energy)
    {
        int spins = 0;
        for (; energy > 0; spins++)
        {
            JsonObject reply = client.SpinAndPlay(energy >= bet ? bet : 1);
            if ((int)reply["ret"]! != 0)
                throw new InvalidOperationException($"A spin was refused with {reply["ret"]}.");
            energy = (int)reply["data"]!["tili"]!;
        }

        return spins;
    }
}
