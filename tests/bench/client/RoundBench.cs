using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>
/// Frames of an attack and of a raid while the player chooses a target, and the memory that fifty rounds leave behind. Run it alone: other
/// benches leave their own memory behind.
/// </summary>
public static class RoundBench
{
    private const int Rounds = 50;

    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        foreach (string round in (string[])["fire", "steal"])
            FrameBench.Measure($"{round} at the choice", play => Begin(play).Spin(round).ExpectChoice().Seconds(3));
        PlayMany();
    }

    private static PlaySession Begin(PlaySession play)
    {
        foreach (string command in (string[])["island 6", "guides-seen all", "set tili 200"])
            play.Server.Control.Run(command);
        return play.SignIn();
    }

    private static void PlayMany()
    {
        using var play = new PlaySession();
        Begin(play);
        for (int round = 1; round <= Rounds; round++)
        {
            play.Spin(round % 2 == 0 ? "fire" : "steal").ExpectChoice().Snapshot();
            play.PlayRound();
            if (round % 10 != 0) continue;
            long heap = GC.GetTotalMemory(forceFullCollection: true);
            Console.WriteLine($"after round {round}: {Environment.WorkingSet >> 20} MB, {heap >> 20} MB of it collected heap, "
                + $"{World.ActiveNodes().Count()} nodes switched on");
        }
    }
}
