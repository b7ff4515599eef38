using System.Diagnostics;

namespace Tidewarden.Bench;

/// <summary>How long a developer waits from a changed line of a window's code to the window's picture. Changes a file, and puts it back.</summary>
internal static class ChangeBench
{
    private const int Rounds = 3;
    private const string Window = "UIMenu";

    public static void Run()
    {
        string file = Directory.GetFiles(Path.Combine(ContentFolders.Repository, "client"), $"{Window}.cs", SearchOption.AllDirectories).Single();
        string picture = Path.Combine(Path.GetTempPath(), $"tidewarden-{Guid.NewGuid():N}.png");
        string before = File.ReadAllText(file);
        List<double> times = [];
        try
        {
            Look(); // whatever else has changed is built first
            for (int round = 0; round < Rounds; round++)
            {
                File.WriteAllText(file, $"{before}\ninternal static class ChangeBench{round};\n");
                times.Add(Look());
            }
        }
        finally
        {
            File.WriteAllText(file, before);
            File.Delete(picture);
        }

        Figures.Row("a changed line to a picture of its window", $"{times.Order().ElementAt(Rounds / 2):0} s", "25 s");

        double Look()
        {
            File.Delete(picture);
            long start = Stopwatch.GetTimestamp();
            var show = new ProcessStartInfo("dotnet", ["run", "--project", "tests/play", "--", "--window", Window, "--picture", picture])
            {
                WorkingDirectory = ContentFolders.Repository,
                RedirectStandardOutput = true,
            };
            using Process process = Process.Start(show)!;
            string said = process.StandardOutput.ReadToEnd();
            process.WaitForExit();
            return File.Exists(picture) ? Stopwatch.GetElapsedTime(start).TotalSeconds : throw new InvalidOperationException(said);
        }
    }
}
