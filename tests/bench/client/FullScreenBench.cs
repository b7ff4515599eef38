using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The main screen at rest with everything unlocked and every event running, which is more than any day of the calendar has.</summary>
public static class FullScreenBench
{
    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        FrameBench.Cost cost = FrameBench.Measure("fullest main screen", play =>
        {
            StartAllEvents(play.Server.Control.Run);
            foreach (string command in (string[])["island 6 1 1 1 1 1", "unlock all", "guides-seen all"])
                play.Server.Control.Run(command);
            play.SignIn().Rest();
        });
        Figures.Row("fullest main screen at rest, a frame", $"{cost.Median:0.0} ms", "22 ms");
        Figures.Row("the same outside the driver", $"{cost.Outside:0.0} ms", "2 ms");
    }

    /// <param name="control">Gives a server a command, and returns its answer.</param>
    internal static void StartAllEvents(Func<string, string> control)
    {
        foreach (string row in control("activity list").Split('\n'))
            control($"activity start {row.Split(':')[0]} 20d");
    }
}
