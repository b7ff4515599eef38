namespace Tidewarden.Engine;

/// <summary>One hold of a <see cref="HoldCounter"/>. Keep it in a <c>using</c>, or hand it to what it waits for. It can be released twice.</summary>
public sealed class Hold(Action<Hold> release) : IDisposable
{
    public bool IsReleased { get; private set; }

    /// <summary>Lets go when the routine ends, in whatever way.</summary>
    public Routine During(Routine routine) => routine.Finally(Dispose);

    /// <summary>Lets go when the operation is done, or asking it throws.</summary>
    public Hold Until(IOperation operation)
    {
        During(Routines.RunKept(WaitFor(operation)));
        return this;
    }

    public void Dispose()
    {
        if (IsReleased) return;
        IsReleased = true;
        release(this);
    }

    private static IEnumerator WaitFor(IOperation operation)
    {
        yield return operation;
    }
}
