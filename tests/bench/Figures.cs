using System.Diagnostics;

namespace Tidewarden.Bench;

/// <summary>What a player feels, in one table: the benches that print its rows, each in a process of its own. For a quiet machine.</summary>
internal static class Figures
{
    private static readonly Type[] Benches =
        [typeof(LoginBench), typeof(FullScreenBench), typeof(MemoryBench), typeof(VisitBench), typeof(ServerBusy), typeof(ChangeBench)];

    public static void Run()
    {
        Row("what", "measured", "wanted");
        Row("---", "---", "---");
        foreach (Type bench in Benches)
        {
            using Process process = Process.Start(new ProcessStartInfo("dotnet", [typeof(Figures).Assembly.Location, bench.Name])
            {
                RedirectStandardOutput = true,
            })!;
            bool hasRow = false;
            while (process.StandardOutput.ReadLine() is { } line)
            {
                if (!line.StartsWith('|')) continue;
                hasRow = true;
                Console.WriteLine(line);
            }

            process.WaitForExit();
            if (process.ExitCode != 0) Row(bench.Name, $"ended with code {process.ExitCode}", "");
            else if (!hasRow) Row(bench.Name, "could not run", "");
        }
    }

    public static void Row(string what, string measured, string wanted) => Console.WriteLine($"| {what} | {measured} | {wanted} |");
}
