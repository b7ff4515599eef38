using Tidewarden.UnitTests;

namespace Tidewarden.Bench;

/// <summary>
/// Kills servers at random moments of a stream of purchases, and of payments, gifts and swaps between two players. The first coin, gem or
/// piece that is lost or made ends the bench.
/// </summary>
internal static class ServerKills
{
    private const int Kills = 1000;
    private const int PairKills = 400;
    private const int SideBySide = 4;

    public static void Run()
    {
        (int Kills, int Purchases, int AfterCommit)[] runs = Play(seed => PlayAlone(seed));
        Console.WriteLine($"{runs.Sum(run => run.Kills):N0} kills in {runs.Sum(run => run.Purchases):N0} purchases, "
            + $"{runs.Sum(run => run.AfterCommit)} of them between saving and answering: every ledger agrees");
        (int Kills, int Deals)[] pairs = Play(seed => PlayInPairs(seed));
        int kills = pairs.Sum(run => run.Kills), deals = pairs.Sum(run => run.Deals);
        Console.WriteLine($"{kills:N0} kills in {deals:N0} payments, gifts and swaps of two players: every ledger agrees");
    }

    private static T[] Play<T>(Func<int, T> play)
    {
        Task<T>[] runs = [.. Enumerable.Range(0, SideBySide)
            .Select(seed => Task.Factory.StartNew(() => play(seed), TaskCreationOptions.LongRunning))];
        return Task.WhenAll(runs).GetAwaiter().GetResult();
    }

    private static ServerProcess Start(bool encrypt) => new(["--people-pace", "0", .. encrypt ? ["--encrypt"] : Array.Empty<string>()]);

    private static (int, int, int) PlayAlone(int seed)
    {
        bool encrypt = seed % 2 == 1;
        using ServerProcess server = Start(encrypt);
        using var player = new LedgerPlayer(server, encrypt, seed);
        while (player.Kills < Kills / SideBySide)
        {
            player.KeepBuyingPossible();

            // A server's first purchase is mostly compiling, and would draw nearly all the kills.
            player.TryBuy();
            player.KillWithin(TimeSpan.FromMilliseconds(10));
            while (player.KillIsComing)
            {
                if (!player.TryBuy()) player.Audit();
            }
        }

        player.Audit();
        return (player.Kills, player.Purchases, player.KilledAfterCommit);
    }

    private static (int, int) PlayInPairs(int seed)
    {
        bool encrypt = seed % 2 == 1;
        using ServerProcess server = Start(encrypt);
        using var pair = new LedgerPair(server, encrypt, seed);
        while (pair.Kills < PairKills / SideBySide) pair.PlayThroughAKill(TimeSpan.FromMilliseconds(20));
        return (pair.Kills, pair.Deals);
    }
}
