using System.Diagnostics;
using Tidewarden.App;
using Tidewarden.Client;

namespace Tidewarden.Bench;

/// <summary>The real program, started anew for each round: how long a player waits for the login page and then for the wheel.</summary>
internal static class LoginBench
{
    private const int Rounds = 5;

    private static readonly (string Name, Func<bool> IsReached)[] Marks =
    [
        ("splash", static () => Scenes.Current >= GameScenes.Start),
        ("login page", static () => LoginMgr.Instance?.LoginUI is { Enabled: true }),
        ("buttons", static () => LoginMgr.Instance.LoginUI!.Node.GetBelow<LoginButtonBase>() is not null),
        ("wheel", static () => Global.gameStatus == GameStatus.Playing),
    ];

    public static void Run()
    {
        List<double[]> first = [], later = [];
        for (int round = 0; round < Rounds; round++)
        {
            DirectoryInfo data = Directory.CreateTempSubdirectory("tidewarden-bench-");
            first.Add(Play(data));
            later.Add(Play(data));
            data.Delete(recursive: true);
            if (first[^1].Length == Marks.Length && later[^1].Length == Marks.Length) continue;
            Console.WriteLine("The program did not get as far as the wheel.");
            return;
        }

        Console.WriteLine($"wanted: start to login page 1.5 s, login to wheel 3 s; medians of {Rounds}");
        Print("first start", first);
        Print("later start", later);
    }

    /// <summary>Runs inside the program: names each mark as it is reached, and signs in as soon as there are buttons.</summary>
    internal static void Watch()
    {
        int next = 0;
        World.Hook(FramePhase.Events, () =>
        {
            if (next == Marks.Length || !Marks[next].IsReached()) return;
            Console.WriteLine(Marks[next++].Name);
            if (next == Marks.Length - 1) LoginMgr.Instance.LoginByType(LoginType.Guest, true);
            if (next == Marks.Length) Application.Quit();
        });
    }

    /// <summary>Seconds from the start of the process to each mark.</summary>
    private static double[] Play(DirectoryInfo data)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(AppOptions).Assembly.Location, "--port", "0", "--data", data.FullName])
        {
            RedirectStandardOutput = true,
            Environment = { ["DOTNET_STARTUP_HOOKS"] = typeof(LoginBench).Assembly.Location },
        };
        long began = Stopwatch.GetTimestamp();
        using Process program = Process.Start(start)!;
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        using CancellationTokenRegistration giveUp = patience.Token.Register(program.Kill);
        List<double> times = [];
        while (program.StandardOutput.ReadLine() is { } line)
            if (Marks.Any(mark => mark.Name == line)) times.Add(Stopwatch.GetElapsedTime(began).TotalSeconds);
        program.WaitForExit();
        return [.. times];
    }

    private static void Print(string name, List<double[]> rounds)
    {
        double Median(Func<double[], double> figure) => rounds.Select(figure).Order().ElementAt(Rounds / 2);
        Console.WriteLine($"{name}: splash {Median(at => at[0]):F2} s, login page {Median(at => at[1]):F2} s, "
            + $"its buttons {Median(at => at[2]):F2} s; login to wheel {Median(at => at[3] - at[2]):F2} s");
    }
}
