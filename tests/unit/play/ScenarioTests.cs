using System.Diagnostics;
using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>All scenarios are worth nothing if their runner cannot fail.</summary>
public sealed class ScenarioTests
{
    [Theory]
    [InlineData("frames 1; # a remark; expect Nowhere 0.1", "(3)", "there is no Nowhere")]
    [InlineData("expect-no Ship 0", "(1)", "still there")]
    [InlineData("click Ship", "(1)", "nothing that catches the pointer")]
    [InlineData("wait 1; wait 30", "(2)", "the mast breaks")]
    [InlineData("clik Ship", "(1)", "no such step")]
    [InlineData("frames", "(1)", "COUNT is missing")]
    [InlineData("frames 1 2", "(1)", "more than the step takes")]
    [InlineData("frames 1; repeat 2; frames 1", "(2)", "no end")]
    [InlineData("repeat 0; end", "(1)", "above 0")]
    public void A_failure_names_its_line(string steps, string line, string reason)
    {
        using var play = new PlaySession();
        new Node("Ship").Add<Probe>().After(30, () => Log.Error("the mast breaks"));
        string message = Assert.Throws<PlayFailure>(() => new Scenario("test", steps.Split(';')).Run(play)).Message;
        Assert.StartsWith("test" + line, message);
        Assert.Contains(reason, message);
    }

    [Theory]
    [InlineData("--minute", "--seeds 1-2 --minute 20")]
    [InlineData("--sheet", "--no-window --steps wait --sheet")]
    public async Task An_option_that_is_mistyped_or_lacks_its_value_is_not_passed_over(string option, string arguments)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(Scenario).Assembly.Location, .. arguments.Split(' ')]) { RedirectStandardError = true };
        using Process runner = Process.Start(start)!;
        Assert.StartsWith($"There is no option {option},", await runner.StandardError.ReadToEndAsync(TestContext.Current.CancellationToken));
    }

    [Fact]
    public void Repeats_nest()
    {
        using var play = new PlaySession();
        new Scenario("test", ["repeat 2", "frames 10", "repeat 3", "frames 1", "end", "end"]).Run(play);
        Assert.Equal(26, Time.Frame);
    }
}
