namespace Tidewarden.Engine;

/// <summary>Counts the holds on one thing, such as input being off.</summary>
/// <param name="changed">Told true when the first hold is taken and false when the last is let go.</param>
public sealed class HoldCounter(Action<bool>? changed = null)
{
    private readonly List<Hold> _holds = [];

    public int Count => _holds.Count;

    public bool IsHeld => _holds.Count > 0;

    public Hold Take()
    {
        var hold = new Hold(Release);
        _holds.Add(hold);
        if (_holds.Count == 1) changed?.Invoke(true);
        return hold;
    }

    /// <summary>Lets all go. Their owners may still dispose them, without effect on later holds.</summary>
    public void ReleaseAll()
    {
        while (_holds is [.., var last]) last.Dispose();
    }

    private void Release(Hold hold)
    {
        _holds.Remove(hold);
        if (_holds.Count == 0) changed?.Invoke(false);
    }
}

/// <summary>One hold. Keep it in a <c>using</c>, or hand it to what it waits for; letting go twice does nothing.</summary>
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

    /// <summary>Lets go, at the latest, in the frame after the node was switched off or destroyed.</summary>
    public Hold WhileActive(Node node) => Until(Wait.Until(() => IsReleased || !node.ActiveInTree));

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
