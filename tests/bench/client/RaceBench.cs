using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>
/// A running round with its eight ships: 99 of 100 frames should take less than 22 ms, with the race server's share, and a second visit
/// should hold no more than the first. Run it alone: other benches leave their own memory behind.
/// </summary>
public static class RaceBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        using var play = new PlaySession();
        play.Server.Control.Run("unlock all");
        play.SignIn();
        play.Server.Control.Run("union-join");
        play.ToUnion().Click("Tabs/Race");
        foreach (string visit in (string[])["first", "second"])
        {
            play.Server.Control.Run("race-start 8");
            play.RemindOfRace().Click("UIConfirmOption/RightBtn").ExpectRace()
                .Click("UIUnionCompetitionBeCaptainNotify/Confirm").ExpectPhase(1, "StandBy");
            play.Server.Control.Run("race-skip");
            play.ExpectPhase(1, "Running").Seconds(3);
            play.DrawEvery = 1;
            Console.WriteLine($"{visit} visit: {FrameBench.DrawFrames(() => play.Frames(1))}");
            play.DrawEvery = 15;
            Console.Write($"  collected heap: {GC.GetTotalMemory(forceFullCollection: true) >> 20} MB aboard, ");
            play.Click("Right/Exit").Click("UIConfirmOption/RightBtn").ExpectLeftRace();
            long managed = GC.GetTotalMemory(forceFullCollection: true) >> 20;
            Console.WriteLine($"{managed} MB afterwards; the process holds {Environment.WorkingSet >> 20} MB");
        }
    }
}
