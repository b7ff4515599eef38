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
    [InlineData("", "There is no display")]
    [InlineData(":4711", "The window cannot be opened")]
    public async Task Without_a_window_it_says_why_and_ends(string display, string reason)
    {
        using Process program = Start(display);
        string errors = await EndOf(program);
        Assert.Equal(1, program.ExitCode);
        Assert.StartsWith(reason, errors.TrimEnd().Split('\n')[^1]);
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

    private static async Task<string> EndOf(Process program)
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        using CancellationTokenRegistration giveUp = patience.Token.Register(program.Kill);
        string errors = await program.StandardError.ReadToEndAsync(patience.Token);
        await program.WaitForExitAsync(patience.Token);
        return errors;
    }

    private Process Start(string display) => Process.Start(
        new ProcessStartInfo("dotnet", [typeof(AppOptions).Assembly.Location, "--port", "0", "--data", _data.FullName, "--control"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["DISPLAY"] = display },
        })!;
}
