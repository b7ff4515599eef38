using System.Diagnostics;
using Tidewarden.Client;

namespace Tidewarden.Bench;

/// <summary>The content tool as the build runs it, on a copy of the sources and with a cache of its own.</summary>
internal static class ContentBench
{
    public static void Run()
    {
        string repository = Path.GetFullPath(Path.Combine(ContentFolders.Root, "..", ".."));
        DirectoryInfo copy = Directory.CreateTempSubdirectory("tidewarden-bench");
        try
        {
            foreach (string folder in (string[])["content", "client", "tools/content/packages"])
                CopyFolder(Path.Combine(repository, folder), Path.Combine(copy.FullName, folder));
            Build("clean, with fetching its packages (wanted: 60 s)", copy.FullName);
            Build("nothing changed", copy.FullName);
            foreach (string file in (string[])["kit/tile.xml", "pictures/Cdn/gallery-photo.svg"])
            {
                File.AppendAllText(Path.Combine(copy.FullName, "content", file), "<!-- changed -->\n");
                Build($"{file} changed (wanted: 2 s)", copy.FullName);
            }
        }
        finally
        {
            copy.Delete(recursive: true);
        }
    }

    private static void Build(string name, string repository)
    {
        string tool = Path.Combine(AppContext.BaseDirectory.Replace("Tidewarden.Bench", "Tidewarden.Content"), "Tidewarden.Content.dll");
        long start = Stopwatch.GetTimestamp();
        using Process build = Process.Start(
            new ProcessStartInfo("dotnet", [tool, repository, Path.Combine(repository, "output"), typeof(GameClient).Assembly.Location])
            {
                RedirectStandardOutput = true,
                Environment = { ["TIDEWARDEN_CONTENT_CACHE"] = Path.Combine(repository, "cache") },
            })!;
        string said = build.StandardOutput.ReadToEnd();
        build.WaitForExit();
        if (build.ExitCode != 0) throw new InvalidOperationException($"The build failed: {said}");
        Console.WriteLine($"{name}: {Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s");
    }

    private static void CopyFolder(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (string file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
        foreach (string folder in Directory.GetDirectories(from)) CopyFolder(folder, Path.Combine(to, Path.GetFileName(folder)));
    }
}
