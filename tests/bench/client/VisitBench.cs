using Tidewarden.Client;
using Tidewarden.Play;

namespace Tidewarden.Bench;

/// <summary>Every window with its sample, and every scene: what a frame of each costs, and what the process holds after each round of visits.</summary>
public static class VisitBench
{
    private const int Rounds = 2, Frames = 25;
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
        ("attack", "spin fire; expect-choice", "play-round; expect-wheel-free"),
        ("raid", "spin steal; expect-choice", "play-round; expect-wheel-free"),
        ("sea monster", "to-cove", "click Panel/Exit; expect-page Wheel; expect-wheel-free"),
        ("snowy cove", "to-chime", "click Exit/Back; expect-page Wheel; expect-wheel-free"),
    ];

    public static void Run()
    {
        if (!FrameBench.OpenWindow()) return;
        using var play = new PlaySession();
        play.AllowError("");
        FullScreenBench.StartAllEvents(play.Server.Control.Run);
        Run(play, "server island 6 1 1 1 1 1; server unlock all; server guides-seen all; server befriend 8; server chime no-lesson; server set tili 200");
        play.SignIn().CloseGreetings().Seconds(10);
        List<string> memory = [Memory()];
        List<(double Median, string Name)> times = [];
        for (int round = 0; round < Rounds; round++)
        {
            Visit(play, times);
            memory.Add(Memory());
        }

        (double Median, string Name)[] worst = [.. times.GroupBy(one => one.Name).Select(one => (one.Min(time => time.Median), one.Key)).OrderDescending()];
        int slow = worst.Count(one => one.Median > Wanted);
        foreach ((double median, string name) in worst.Take(Math.Max(slow, 12))) Console.WriteLine($"{median,6:0.0} ms  {name}");
        Figures.Row($"every other scene and window ({worst.Length}), a frame", $"{worst[0].Median:0.0} ms at most ({worst[0].Name}), {slow} over 22 ms", "22 ms");
        Figures.Row("memory on the main screen; after visiting everything once; twice", string.Join("; ", memory), "500 MB; no more after twice than after once");
    }

    private static void Visit(PlaySession play, List<(double, string)> times)
    {
        foreach ((string name, string there, string back) in Scenes) Guard(name, there, back);
        foreach (WinID id in WinConfig.WinPrefabPathDict.Keys.Where(id => id != WinID.UILogin && !UIManager.Instance.IsWinOpened(id)).ToArray())
            Guard($"{id}", $"open {id}", $"close {id}");

        void Guard(string name, string there, string back)
        {
            try
            {
                Run(play, there);
                play.Seconds(1);
                times.Add((FrameBench.DrawFrames(frames: Frames).Median, name));
                Run(play, back);
                play.Seconds(0.3);
            }
            catch (PlayFailure failure)
            {
                Console.WriteLine($"not visited: {name}: {failure.Message}");
            }
        }
    }

    /// <summary>With what the game gives back by itself while it runs on.</summary>
    private static string Memory()
    {
        GC.Collect();
        return $"{Environment.WorkingSet >> 20} MB ({GC.GetTotalMemory(forceFullCollection: true) >> 20} of it collected heap)";
    }

    private static void Run(PlaySession play, string steps) => new Scenario("visit", steps.Split(';')).Run(play);
}
