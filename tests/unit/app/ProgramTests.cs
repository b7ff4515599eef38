using System.Diagnostics;
using Tidewarden.App;

namespace Tidewarden.UnitTests;

/// <summary>The real program, in a process of its own.</summary>
public sealed class ProgramTests : IDisposable
{
    private readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("tidewarden-program-");

    public static bool OnLinux => OperatingSystem.IsLinux();

    public static bool HasDisplay => OnLinux && Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 };

    public void Dispose() => _data.Delete(recursive: true);

    [Theory(Skip = "Displays are named only on Linux", SkipUnless = nameof(OnLinux))]
    [InlineData("")]
    [InlineData(":4711")]
    public async Task Without_a_window_it_says_why_and_ends(string display)
    {
        using Process program = Start(display);
        string errors = await EndOf(program);
        Assert.Equal(1, program.ExitCode);
        Assert.StartsWith("The window cannot be opened", errors.TrimEnd().Split('\n')[^1]);
    }

    [Theory(Skip = "Needs a display", SkipUnless = nameof(HasDisplay))]
    [InlineData(0)]
    [InlineData(600)]
    public async Task Closed_in_the_middle_of_loading_it_ends_cleanly(int milliseconds)
    {
        using Process program = Start(Environment.GetEnvironmentVariable("DISPLAY")!);
        CancellationToken testEnd = TestContext.Current.CancellationToken;
        while (await program.StandardOutput.ReadLineAsync(testEnd) is { } line && !line.StartsWith("Control token")) { }
        await Task.Delay(milliseconds, testEnd);
        Process.Start("sh", ["-c", $"kill {program.Id}"]).Dispose();
        string errors = await EndOf(program);
        Assert.Equal(0, program.ExitCode);
        Assert.DoesNotContain("Exception", errors);
    }

    [Theory(Skip = "Needs a display", SkipUnless = nameof(HasDisplay))]
    [InlineData("Android")]
    [InlineData("assets/start")]
    [InlineData("assets/common")]
    [InlineData("assets/login")]
    public async Task With_a_damaged_archive_of_its_start_it_says_so_and_ends(string archive)
    {
        string real = typeof(AppOptions).Assembly.Location, name = Path.GetFileName(real), installed = Path.Combine(_data.FullName, "installed");
        File.Copy(real, LinkAllBut(name, Path.GetDirectoryName(real)!, installed));
        string damaged = Path.GetRelativePath(ContentFolders.Root, ContentFolders.PackedArchive(archive));
        File.WriteAllText(LinkAllBut(damaged, ContentFolders.Root, Path.Combine(installed, "content")), "PK");

        using Process program = Start(Environment.GetEnvironmentVariable("DISPLAY")!, Path.Combine(installed, name));
        string errors = await EndOf(program);
        Assert.Equal(1, program.ExitCode);
        Assert.Contains("The game cannot start.", errors);
    }

    /// <summary>Makes a folder of links to what another holds, and returns the path of the one file that it leaves out.</summary>
    private static string LinkAllBut(string file, string from, string to)
    {
        string[] names = file.Split('/', 2);
        Directory.CreateDirectory(to);
        foreach (FileSystemInfo entry in new DirectoryInfo(from).EnumerateFileSystemInfos().Where(entry => entry.Name != names[0]))
            File.CreateSymbolicLink(Path.Combine(to, entry.Name), entry.FullName);
        return names.Length == 1 ? Path.Combine(to, file) : LinkAllBut(names[1], Path.Combine(from, names[0]), Path.Combine(to, names[0]));
    }

    private static async Task<string> EndOf(Process program)
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        using CancellationTokenRegistration giveUp = patience.Token.Register(program.Kill);
        string errors = await program.StandardError.ReadToEndAsync(patience.Token);
        await program.WaitForExitAsync(patience.Token);
        return errors;
    }

    private Process Start(string display, string? program = null) => Process.Start(
        new ProcessStartInfo("dotnet", [program ?? typeof(AppOptions).Assembly.Location, "--port", "0", "--data", _data.FullName, "--control"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["DISPLAY"] = display },
        })!;
}
