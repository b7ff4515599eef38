namespace Tidewarden.Play;

internal static class Program
{
    private const string Usage = """
        PATH...                         plays these scenarios, or all below these folders; without any, all in tests/play/scenarios
        --steps "STEP; STEP"            plays these steps
        --window ID --picture FILE      shows one window of the game with sample data
        --template NAME --picture FILE  shows one template without the game
        --pictures FOLDER               where pictures go (artifacts/pictures)
        --scale N                       pixels a point (1)
        --watch                         plays in real time
        --one-context                   brings pictures to the driver within the frames, as on systems without X
        --no-window                     plays without a window, and so without pictures
        """;

    private static int Main(string[] args)
    {
        if (args.Contains("--help"))
        {
            Console.WriteLine($"{Usage}\n\nSteps:\n{string.Join('\n', Scenario.Help)}");
            return 0;
        }

        List<string> rest = [.. args];
        bool watch = rest.Remove("--watch"), window = !rest.Remove("--no-window"), oneContext = rest.Remove("--one-context");
        string pictures = Take(rest, "--pictures") ?? Path.Combine(ContentFolders.Root, "..", "pictures");
        float scale = Numbers.One(Take(rest, "--scale") ?? "1");
        List<Scenario> scenarios = Choose(rest);
        if (window && !GameWindow.TryOpen("Tidewarden", out string problem, scale, oneContext))
        {
            Console.Error.WriteLine(problem);
            return 1;
        }

        int failed = scenarios.Count(scenario => !Passes(scenario, watch, Path.Combine(pictures, scenario.Name)));
        GameWindow.Close();
        Console.WriteLine($"{scenarios.Count - failed} passed, {failed} failed");
        return failed == 0 ? 0 : 1;
    }

    private static List<Scenario> Choose(List<string> rest)
    {
        string[] look = ["wait 1.5", $"picture \"{Take(rest, "--picture") ?? "picture"}\""];
        if (Take(rest, "--window") is { } id) return [new Scenario(id, ["sign-in", $"open {id}", .. look])];
        if (Take(rest, "--template") is { } name) return [new Scenario("template", [$"show {name}", .. look])];
        if (Take(rest, "--steps") is { } steps) return [new Scenario("steps", steps.Split(';'))];
        if (rest.Count == 0) rest.Add(Path.Combine(AppContext.BaseDirectory, "scenarios"));
        return [.. rest.SelectMany(ScenarioFiles).Select(Scenario.Load)];
    }

    private static IEnumerable<string> ScenarioFiles(string path) =>
        Directory.Exists(path) ? Directory.GetFiles(path, "*.play", SearchOption.AllDirectories).Order() : [path];

    private static bool Passes(Scenario scenario, bool watch, string pictures)
    {
        using var play = new PlaySession { RealTime = watch, PictureFolder = pictures };
        try
        {
            scenario.Run(play);
            Console.WriteLine($"ok     {scenario.Name}");
            return true;
        }
        catch (PlayFailure failure)
        {
            Console.WriteLine($"FAILED {failure.Message}");
            if (play.Save(play.Snapshot(), "failed") is { } picture) Console.WriteLine($"  see {picture}");
            return false;
        }
    }

    private static string? Take(List<string> arguments, string option)
    {
        int at = arguments.IndexOf(option);
        if (at < 0 || at + 1 == arguments.Count) return null;
        string value = arguments[at + 1];
        arguments.RemoveRange(at, 2);
        return value;
    }
}
