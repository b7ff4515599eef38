using System.Collections;

namespace Quorvel;

/// <summary>Makes waits and routines awaitable. They run in the host's frames.</summary>
public static class RoutineAwaitExtensions
{
    public static SimpleRoutineAwaiter GetAwaiter(this FrameWait instruction)
    {
        var awaiter = new SimpleRoutineAwaiter();
        Start(Steps());
        return awaiter;

        IEnumerator Steps()
        {
            yield return instruction;
            awaiter.Complete(null);
        }
    }

    /// <summary>The result is the routine's last value. What it throws, or a routine that it yields, reaches the awaiting code.</summary>
    public static SimpleRoutineAwaiter<T> GetAwaiter<T>(this IEnumerator<T> routine)
    {
        var awaiter = new SimpleRoutineAwaiter<T>();
        Start(new RoutineWrapper<T>(routine, awaiter).Run());
        return awaiter;
    }

    public static void RunOnMainScheduler(Action action)
    {
        if (AsyncUtils.IsInMainThread()) QuorvelContext.RunHere(action);
        else QuorvelContext.RunOnMainThread(action);
    }

    private static void Start(IEnumerator steps)
    {
        RunOnMainScheduler(() =>
        {
            _ = QuorvelContext.Instance; // its holder runs the routine
            QuorvelRuntime.Host.StartRoutine(steps);
        });
    }
}
