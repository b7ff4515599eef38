using Tidewarden.Server;
using Tidewarden.UnitTests;

namespace Tidewarden.Bench;

/// <summary>After how many spins players complete the first group and the first sea, with the cards of the wheel and the islands alone.</summary>
internal static class CardPace
{
    private const int Players = 12, SpinsBetweenPurchases = 20, MostSpins = 8000;

    public static void Run()
    {
        Console.WriteLine("wanted: the first group after a few days of play, and the first sea after some weeks; 150 spins are a day");
        using var server = GameServer.Start(ServerOptions.ForTests(seed: 11, () => new DateTime(2026, 3, 2, 12, 0, 0, DateTimeKind.Utc)));
        using var client = new ScriptedClient(server.Address);
        List<int> groups = [], seas = [];
        for (int i = 0; i < Players; i++)
        {
            client.SignInAsGuest($"cards-{i}");
            string me = $"as {client.Uid} ";
            server.Control.Run(me + "island 3 0 0 0 0 0");
            server.Control.Run(me + "unlock guardCard");
            int group = 0, spins = 0;
            while (spins < MostSpins)
            {
                server.Control.Run(me + "set tili 40");
                for (int spin = 0; spin < SpinsBetweenPurchases; spin++, spins++) client.SpinAndPlay(1);
                for (int step = 0; step < 25; step++)
                    client.Post("userplanet/buy/", new Wire.Form { ["id"] = step % 5 + 1, ["index"] = step / 5 + 1 });

                int[] cards = [.. server.Control.Run(me + "cards").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(card => int.Parse(card.Split(':')[0]))];
                if (group == 0 && cards.Count(card => card / 100 == 1) == 9) group = spins;
                if (cards.Count(card => card / 100 <= 6) == 6 * 9) break;
            }

            groups.Add(group);
            seas.Add(spins);
        }

        Console.WriteLine($"first group: {Spread(groups)}; first sea: {Spread(seas)}");
    }

    private static string Spread(List<int> spins)
    {
        spins.Sort();
        return $"{spins[spins.Count / 2]:N0} spins (8 of 10 players from {spins[spins.Count / 10]:N0} to {spins[spins.Count * 9 / 10]:N0})";
    }
}
