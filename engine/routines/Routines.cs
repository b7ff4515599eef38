namespace Tidewarden.Engine;

/// <summary>Runs all routines, in the order in which they were started. The first step runs inside the call that starts one.</summary>
public static class Routines
{
    private static readonly List<Routine> Running = [];
    private static int _fixedTurn;
    private static int _endOfFrameTurn;

    /// <summary>The names of those that have not ended, for finding one that should have.</summary>
    internal static IEnumerable<string> Unfinished => Running.Where(routine => !routine.IsDone).Select(routine => routine.Describe());

    /// <summary>Runs until the scene is left.</summary>
    public static Routine RunInScene(IEnumerator steps) => Start(new Routine(steps, null, ofScene: true));

    /// <summary>Runs on across scenes.</summary>
    public static Routine RunKept(IEnumerator steps) => Start(new Routine(steps, null, ofScene: false));

    internal static Routine RunFor(Component owner, IEnumerator steps)
    {
        var routine = new Routine(steps, owner, ofScene: false);
        if (!owner.CanRunRoutines)
        {
            Log.Warning($"{steps.GetType().Name} did not start: {owner} is switched off");
            routine.Stop();
            return routine;
        }

        (owner.OwnRoutines ??= []).Add(routine);
        return Start(routine);
    }

    /// <summary>A routine never resumes in the turn in which it yielded.</summary>
    internal static int Turn(ResumePoint point) => point switch
    {
        ResumePoint.Frame => Time.Frame,
        ResumePoint.FixedStep => _fixedTurn,
        ResumePoint.EndOfFrame => _endOfFrameTurn,
    };

    internal static void Resume(ResumePoint point)
    {
        if (point == ResumePoint.FixedStep) _fixedTurn++;
        if (point == ResumePoint.EndOfFrame) _endOfFrameTurn++;
        for (int i = 0; i < Running.Count; i++) Running[i].ResumeIfDue(point);
        if (point == ResumePoint.EndOfFrame) Running.RemoveAll(static routine => routine.IsDone);
    }

    internal static void StopThoseOfScene()
    {
        for (int i = 0; i < Running.Count; i++)
            if (Running[i].OfScene) Running[i].Stop();
    }

    internal static void StopAll()
    {
        for (int i = 0; i < Running.Count; i++) Running[i].Stop();
        Running.Clear();
    }

    private static Routine Start(Routine routine)
    {
        Running.Add(routine);
        routine.Step();
        return routine;
    }
}
