using System.Diagnostics;
using System.Globalization;

namespace Tidewarden.Bench;

/// <summary>What loading costs the frames: each <see cref="LoadingRound"/> in a new process, so that no code has run before.</summary>
internal static class LoadingBench
{
    private const int Rounds = 5;
    private const double Limit = 4;

    public static void Run()
    {
        List<(string Stage, double[] Frames)> stages = [];
        for (int round = 0; round < Rounds; round++)
        {
            DirectoryInfo data = Directory.CreateTempSubdirectory("tidewarden-bench-");
            stages.AddRange(Play("first start", data));
            stages.AddRange(Play("second start", data));
            data.Delete(recursive: true);
        }

        Console.WriteLine($"wanted: no frame over {Limit} ms; {Rounds} processes for each start");
        foreach (IGrouping<string, double[]> stage in stages.GroupBy(each => each.Stage, each => each.Frames))
        {
            double[] frames = [.. stage.SelectMany(round => round)];
            Console.WriteLine($"{stage.Key}: {frames.Count(frame => frame > Limit)} of {frames.Length} over; "
                + $"the longest of each process: {string.Join(", ", stage.Select(round => $"{round.Max():F1}"))} ms");
        }
    }

    private static List<(string Stage, double[] Frames)> Play(string start, DirectoryInfo data)
    {
        using Process round = Process.Start(
            new ProcessStartInfo("dotnet", [typeof(LoadingBench).Assembly.Location, LoadingRound.Option, data.FullName])
            {
                RedirectStandardOutput = true,
            })!;
        List<(string, double[])> stages = [];
        while (round.StandardOutput.ReadLine() is { } line)
        {
            if (line.Split(LoadingRound.Separator) is [var stage, _, ..] parts)
                stages.Add(($"{start}, {stage}", [.. parts.Skip(1).Select(frame => double.Parse(frame, CultureInfo.InvariantCulture))]));
        }

        round.WaitForExit();
        return round.ExitCode == 0 ? stages : throw new InvalidOperationException($"A round ended with code {round.ExitCode}");
    }
}
