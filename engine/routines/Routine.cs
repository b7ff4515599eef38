namespace Tidewarden.Engine;

/// <summary>The handle of a running routine. Yielding it waits until the routine has ended, in whatever way.</summary>
public sealed class Routine : IOperation
{
    private readonly Stack<IEnumerator> _stack = [];
    private readonly Type _stepsType;
    private IOperation? _operation;
    private ResumePoint _point;
    private double _resumeAt;
    private int _yieldedInTurn;
    private bool _stepping;
    private Action? _ended;

    internal Routine(IEnumerator steps, Component? owner, bool ofScene)
    {
        _stack.Push(steps);
        _stepsType = steps.GetType();
        Owner = owner;
        OfScene = ofScene;
    }

    public bool IsDone { get; private set; }

    /// <summary>Whether it, or a routine whose steps it yielded, threw.</summary>
    public bool Failed { get; private set; }

    /// <summary>Whether it was stopped before its end, by hand or with its owner.</summary>
    public bool Stopped { get; private set; }

    internal Component? Owner { get; }

    internal bool OfScene { get; }

    /// <summary>Ends it and runs its <c>finally</c> blocks, innermost first. One that stops itself still finishes the step it is in.</summary>
    public void Stop()
    {
        if (IsDone) return;
        Stopped = true;
        MarkDone();
        if (!_stepping) CleanUp();
    }

    /// <summary>Calls when the routine has ended in whatever way; at once when it already has.</summary>
    public Routine Finally(Action action)
    {
        if (IsDone && !_stepping) action();
        else _ended += action;
        return this;
    }

    internal void ResumeIfDue(ResumePoint point)
    {
        if (IsDone || _stepping || point != _point || _yieldedInTurn == Routines.Turn(point) || !Time.Reached(_resumeAt)) return;
        Step();
    }

    internal void Step()
    {
        _stepping = true;
        try
        {
            while (!IsDone && (_operation is null || _operation.IsDone) && !IsDone)
            {
                _operation = null;
                if (!Advance()) break;
            }
        }
        catch (Exception error)
        {
            Failed = true;
            MarkDone();
            Log.Exception(error, Describe());
        }

        _stepping = false;
        if (IsDone) CleanUp();
    }

    /// <summary>Runs up to the next yield; false when that means waiting for a later turn.</summary>
    private bool Advance()
    {
        IEnumerator steps = _stack.Peek();
        if (!steps.MoveNext())
        {
            (_stack.Pop() as IDisposable)?.Dispose();
            if (_stack.Count == 0) MarkDone();
            return true;
        }

        object? yielded = steps.Current;
        var wait = yielded as Wait;
        _point = wait?.Point ?? ResumePoint.Frame;
        _resumeAt = Time.ExactNow + (wait?.Length ?? 0);
        _yieldedInTurn = Routines.Turn(_point);
        switch (yielded)
        {
            case null or Wait:
                return false;
            case IOperation operation:
                _operation = operation;
                return true;
            case IEnumerator inner:
                _stack.Push(inner);
                return true;
            default:
                throw new InvalidOperationException($"A routine cannot wait for a {yielded.GetType().Name}");
        }
    }

    private void MarkDone()
    {
        IsDone = true;
        Owner?.OwnRoutines?.Remove(this);
    }

    private void CleanUp()
    {
        _operation = null;
        while (_stack.TryPop(out IEnumerator? steps))
        {
            try
            {
                (steps as IDisposable)?.Dispose();
            }
            catch (Exception error)
            {
                Log.Exception(error, Describe());
            }
        }

        Action? ended = _ended;
        _ended = null;
        foreach (Action action in Delegate.EnumerateInvocationList(ended)) Log.Guard(action);
    }

    internal string Describe() => $"Routine {_stepsType.DeclaringType?.Name}.{_stepsType.Name}";
}
