namespace Tidewarden.UnitTests;

/// <summary>Base of tests that need a world: an empty one on a stepped clock. An error in the log that was not taken fails the test.</summary>
public abstract class WorldTest : IDisposable
{
    private readonly List<string> _errors = [];

    protected WorldTest()
    {
        Log.ConsoleLevel = null;
        World.Reset(SteppedClock, seed: 7);
        Log.Written += Note;
    }

    protected SteppedClock SteppedClock { get; } = new();

    public virtual void Dispose()
    {
        World.Reset();
        Log.Written -= Note;
        if (TakeErrors() is { Length: > 0 } errors) Assert.Fail($"Errors in the log:\n{string.Join('\n', errors)}");
    }

    /// <summary>The errors logged so far; the test thereby says that it expected them.</summary>
    protected string[] TakeErrors()
    {
        lock (_errors)
        {
            string[] taken = [.. _errors];
            _errors.Clear();
            return taken;
        }
    }

    /// <summary>Steps frames until the condition holds; fails after so many game seconds.</summary>
    protected static void StepUntil(Func<bool> condition, double mostSeconds = 30)
    {
        double end = Clock.Uptime + mostSeconds;
        while (!condition())
        {
            Assert.True(Clock.Uptime < end, $"Still waiting after {mostSeconds} s");
            World.Step();
        }
    }

    /// <summary>Runs a routine to its end.</summary>
    protected static void Finish(IEnumerator steps, double mostSeconds = 30)
    {
        Routine routine = Routines.RunKept(steps);
        StepUntil(() => routine.IsDone, mostSeconds);
    }

    private void Note(LogLevel level, string line)
    {
        if (level != LogLevel.Error) return;
        lock (_errors) _errors.Add(line);
    }
}
