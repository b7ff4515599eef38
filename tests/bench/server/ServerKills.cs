using Tidewarden.UnitTests;

namespace Tidewarden.Bench;

/// <summary>Kills servers at random moments of a stream of purchases. The first coin that is lost or made ends the bench.</summary>
internal static class ServerKills
{
    private const int Kills = 1000;
    private const int SideBySide = 4;

    public static void Run()
    {
        Task<(int Kills, int Purchases, int AfterCommit)>[] runs =
            [.. Enumerable.Range(0, SideBySide).Select(seed => Task.Factory.StartNew(() => Play(seed), TaskCreationOptions.LongRunning))];
        Task.WaitAll(runs);
        Console.WriteLine($"{runs.Sum(run => run.Result.Kills):N0} kills in {runs.Sum(run => run.Result.Purchases):N0} purchases, "
            + $"{runs.Sum(run => run.Result.AfterCommit)} of them between saving and answering: every ledger agrees");
    }

    private static (int, int, int) Play(int seed)
    {
        bool encrypt = seed % 2 == 1;
        using var server = new ServerProcess(["--people-pace", "0", .. encrypt ? ["--encrypt"] : Array.Empty<string>()]);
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
}
