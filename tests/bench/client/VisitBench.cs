using System.Diagnostics;
using Tidewarden.Client;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>
/// Every window with its sample, and every scene: what a frame of each costs, and what the process holds after each round of visits.
/// </summary>
public static class VisitBench
{
    private const int Frames = 9;
    private const double Wanted = 22;

    /// <summary>The steps that lead to a scene, and those that lead back to the wheel.</summary>
    private static readonly (string Name, string There, string Back)[] Scenes =
    [
        ("shop", "click NavShop; expect-page Shop", "click NavWheel; expect-page Wheel"),
        ("cards", "click NavGuardCard; expect-page GuardCard", "click NavWheel; expect-page Wheel"),
        ("island", "to-build-page", "click NavWheel; expect-page Wheel"),
        ("union", "to-union", "click NavWheel; expect-page Wheel"),
        ("sea chart", "open-chart", "key escape; expect-no-chart; click NavWheel; expect-page Wheel"),
        ("visit", "visit near; expect-visit", "key escape; expect-no-chart Wheel"),
        ("sea monster", "to-cove", "click Panel/Exit; expect-page Wheel; close-greetings; expect-game"),
        ("snowy cove", "to-chime", "click Exit/Back; expect-page Wheel; close-greetings; expect-game"),
        ("attack", "spin fire; expect-choice", "play-round; close-greetings; wait 3; close-greetings"),
        ("raid", "spin steal; expect-choice", "play-round; close-greetings; wait 3; close-greetings"),
    ];

    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        using var play = new PlaySession { DrawEvery = 60 };
        play.AllowError("");
        FullScreenBench.StartAllEvents(play.Server.Control.Run);
        Run(play, "server island 6 1 1 1 1 1; server unlock all; server guides-seen all");
        Run(play, "server befriend 8; server chime no-lesson; server set tili 200");
        play.SignIn().Rest();
        List<string> memory = [Held()];
        List<(double Median, string Name)> times = [];
        Visit(play, name =>
        {
            times.Add((FrameBench.DrawFrames(frames: Frames).Median, name));
            Console.WriteLine($"{times[^1].Median,6:0.0} ms  {name}");
        });
        memory.Add(Held());
        long start = Stopwatch.GetTimestamp();
        Visit(play, _ => play.Snapshot());
        Console.WriteLine($"the second round took {Stopwatch.GetElapsedTime(start).TotalSeconds:0} s");
        memory.Add(Held());

        (double Median, string Name)[] worst = [.. times.OrderDescending()];
        int slow = worst.Count(one => one.Median > Wanted);
        Console.WriteLine($"worst: {string.Join(", ", worst.Take(Math.Max(slow, 12)).Select(one => $"{one.Name} {one.Median:0.0} ms"))}");
        Figures.Row($"every other scene and window ({worst.Length}), a frame",
            $"{worst[0].Median:0.0} ms at most ({worst[0].Name}), {slow} over 22 ms", "22 ms");
        Figures.Row("memory after a full collection: before any visit; after visiting everything once; twice", string.Join("; ", memory),
            "no more after twice than after once");
    }

    private static void Visit(PlaySession play, Action<string> look)
    {
        foreach ((string name, string there, string back) in Scenes) Guard(name, there, back);
        foreach (WinID id in WindowSteps.Closed())
            Guard($"{id}", $"open {id}", $"close {id}");

        void Guard(string name, string there, string back)
        {
            int before = World.ActiveNodes().Count();
            int Left() => World.ActiveNodes().Count() - before;
            try
            {
                Run(play, there);
                play.Seconds(0.5);
                look(name);
                Run(play, back);
                play.Seconds(0.5);
                if (PopupMgr.Instance.PopupActive) play.CloseGreetings(); // the chat, for one, offers a film
                if (Left() > 50) play.Seconds(4); // prizes that fly to the counters
                if (Left() > 50) Console.WriteLine($"  {name} leaves {Left()} nodes switched on");
            }
            catch (PlayFailure failure)
            {
                Console.WriteLine($"not visited: {name}: {failure.Message}");
            }
        }
    }

    /// <summary>What stays when all that can be given back has been, so that only real growth shows.</summary>
    private static string Held()
    {
        Memory.GiveBack();
        return $"{Environment.WorkingSet >> 20} MB ({GC.GetTotalMemory(false) >> 20} of it collected heap)";
    }

    private static void Run(PlaySession play, string steps) => new Scenario("visit", steps.Split(';')).Run(play);
}
