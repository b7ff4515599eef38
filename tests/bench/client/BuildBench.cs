using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>The build page at rest, and what ten voyages leave behind. Run it alone: other benches leave their own memory behind.</summary>
public static class BuildBench
{
    private const int Voyages = 10;

    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        Sail();
        FrameBench.Measure("build page at rest", play =>
        {
            play.Server.Control.Run("island 1 4 3 5 2 1");
            play.SignIn().ToBuildPage().Seconds(30);
        });
    }

    private static void Sail()
    {
        using var play = new PlaySession();
        play.Server.Control.Run("guides-seen all");
        play.SignIn();
        for (int voyage = 1; voyage <= Voyages; voyage++)
        {
            // The refresh after a pause tells the client of the island that the command has built.
            play.Server.Control.Run("nearly-finish");
            play.Minimise(200).Seconds(2).ToBuildPage().Click("Card5").Claim().Click("UINewIsland/Sail").ExpectView("Wheel");

            // Some islands greet with a gift.
            play.Seconds(10).CloseGreetings().Seconds(20);
            long heap = GC.GetTotalMemory(forceFullCollection: true);
            Console.WriteLine($"after voyage {voyage}: {Environment.WorkingSet >> 20} MB, {heap >> 20} MB of it collected heap, "
                + $"{World.ActiveNodes().Count()} nodes switched on");
        }
    }
}
