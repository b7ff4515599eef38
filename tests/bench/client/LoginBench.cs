using System.Diagnostics;
using System.Net.Http.Headers;
using System.Runtime;
using Tidewarden.App;
using Tidewarden.Client;

namespace Tidewarden.Bench;

/// <summary>The real program, started anew for each round: how long a player waits for the login page and then for the wheel.</summary>
internal static class LoginBench
{
    private const int Rounds = 3;
    private const string Compiled = " methods were compiled on the way";

    private static readonly string[] NewPlayer = ["tutorial off", "guides-seen all", "island 6 3 3 2 2 1", "befriend 5"];

    private static readonly (string Name, Func<bool> IsReached)[] Marks =
    [
        ("splash", static () => Scenes.Current >= GameScenes.Start),
        ("login page", static () => LoginMgr.Instance?.LoginUI is { Enabled: true }),
        ("buttons", static () => LoginMgr.Instance.LoginUI!.Node.GetBelow<LoginButtonBase>() is not null),
        ("wheel", static () => Global.gameStatus == GameStatus.Playing),
    ];

    public static void Run()
    {
        List<double[]> first = [], later = [], away = [];
        for (int round = 0; round < Rounds; round++)
        {
            DirectoryInfo data = Directory.CreateTempSubdirectory("tidewarden-bench-");
            first.Add(Play(data, NewPlayer));
            later.Add(Play(data));
            away.Add(Play(data, "advance 30d"));
            data.Delete(recursive: true);
            if (new[] { first, later, away }.All(starts => starts[^1].Length == Marks.Length)) continue;
            Console.WriteLine("The program did not get as far as the wheel.");
            return;
        }

        Console.WriteLine($"medians of {Rounds}");
        Print("first start", first);
        Print("later start", later);
        Print("after 30 days", away);
        double usual = Median(later, LoginToWheel);
        Figures.Row("start to login page", $"{Median(later, static at => at[1]):0.0} s", "1.5 s");
        Figures.Row("later login to wheel", $"{usual:0.0} s", "3 s");
        Figures.Row("first login after 30 days away, against a usual one", $"{Median(away, LoginToWheel) - usual:+0.0;-0.0} s", "under 1 s more");
    }

    /// <summary>Runs inside the program: names each mark as it is reached, and signs in when it is told to after there are buttons.</summary>
    internal static void Watch()
    {
        int next = 0;
        World.Hook(FramePhase.Events, () =>
        {
            if (next == Marks.Length || !Marks[next].IsReached()) return;
            Console.WriteLine(Marks[next++].Name);
            if (next == Marks.Length)
            {
                Console.WriteLine($"{JitInfo.GetCompiledMethodCount()}{Compiled}");
                Application.Quit();
            }

            if (next != Marks.Length - 1) return;
            Console.ReadLine();
            LoginMgr.Instance.LoginByType(LoginType.Guest, readLocalAccount: true);
        });
    }

    /// <summary>Seconds from the start of the process to each mark.</summary>
    /// <param name="commands">Control commands for the server, right before the login. Their time counts as part of the login's.</param>
    private static double[] Play(DirectoryInfo data, params string[] commands)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(AppOptions).Assembly.Location, "--port", "0", "--control", "--data", data.FullName])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            Environment = { ["DOTNET_STARTUP_HOOKS"] = typeof(LoginBench).Assembly.Location },
        };
        long began = Stopwatch.GetTimestamp();
        using Process program = Process.Start(start)!;
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        using CancellationTokenRegistration giveUp = patience.Token.Register(program.Kill);
        using var control = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        List<double> times = [];
        while (program.StandardOutput.ReadLine() is { } line)
        {
            if (line.Split(["Control token for ", ": "], StringSplitOptions.None) is ["", var address, var token])
            {
                control.BaseAddress = new Uri(address);
                control.DefaultRequestHeaders.Authorization = new AuthenticationHeaderValue("Bearer", token);
            }

            if (line.EndsWith(Compiled, StringComparison.Ordinal)) Console.WriteLine(line);
            if (Marks.All(mark => mark.Name != line)) continue;
            times.Add(Stopwatch.GetElapsedTime(began).TotalSeconds);
            if (times.Count != Marks.Length - 1) continue;
            foreach (string command in commands)
                using (var request = new HttpRequestMessage(HttpMethod.Post, "control") { Content = new StringContent(command) })
                    control.Send(request).Dispose();
            program.StandardInput.WriteLine();
        }

        program.WaitForExit();
        return [.. times];
    }

    private static double LoginToWheel(double[] at) => at[3] - at[2];

    private static double Median(List<double[]> rounds, Func<double[], double> figure) => rounds.Select(figure).Order().ElementAt(Rounds / 2);

    private static void Print(string name, List<double[]> rounds) => Console.WriteLine(
        $"{name}: splash {Median(rounds, static at => at[0]):F2} s, login page {Median(rounds, static at => at[1]):F2} s, "
        + $"its buttons {Median(rounds, static at => at[2]):F2} s; login to wheel {Median(rounds, LoginToWheel):F2} s");
}
