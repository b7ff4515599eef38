namespace Tidewarden.Client;

/// <summary>Runs the routines that have no component of their own. The first step runs inside the call.</summary>
public static class CoroutineProxy
{
    private static readonly List<Routine> OfScene = [];

    /// <summary>Ends with the scene, and at a logout.</summary>
    public static Routine Start(IEnumerator steps)
    {
        Routine routine = Routines.RunInScene(steps);
        OfScene.Add(routine);
        return routine.Finally(() => OfScene.Remove(routine));
    }

    /// <summary>Outlives scenes and logouts.</summary>
    public static Routine StartWithoutStop(IEnumerator steps) => Routines.RunKept(steps);

    /// <summary>Stops a routine of <see cref="Start"/>; any other is left running.</summary>
    public static void Stop(Routine? routine)
    {
        if (routine != null && OfScene.Contains(routine)) routine.Stop();
    }

    /// <summary>Stops all routines of <see cref="Start"/>.</summary>
    public static void StopAll()
    {
        foreach (Routine routine in OfScene.ToArray()) routine.Stop();
    }
}
