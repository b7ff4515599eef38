using Tidewarden.Server;
using Tidewarden.UnitTests;
using Tidewarden.Wire;

namespace Tidewarden.Bench;

/// <summary>Memory must level off under any amount of nonsense, and the server go on answering.</summary>
internal static class ServerNonsense
{
    private const int Rounds = 4;
    private const int Senders = 4;
    private const int Each = 1250;

    public static void Run()
    {
        using var server = new ServerProcess();
        using var client = new ScriptedClient(server.Address);
        client.SignInAsGuest();
        string[] paths = [.. FeatureCatalogue.Own.Paths.Keys, RpcEnvelope.Path];
        for (int round = 1; round <= Rounds; round++)
        {
            Parallel.For(0, Senders, sender =>
            {
                var nonsense = new Nonsense(client, paths, round * Senders + sender);
                for (int i = 0; i < Each; i++)
                {
                    nonsense.SendBytes();
                    nonsense.SendForm();
                }
            });
            Console.WriteLine($"after {round * Senders * Each:N0} broken connections and as many senseless forms: "
                + $"a refresh answers {client.Post("game/update/")["ret"]}, at most {server.PeakMemory >> 20} MB");
        }
    }
}
