using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Quorvel;

/// <summary>Ends once, and lets the awaiting code go on on the main thread.</summary>
public class SimpleRoutineAwaiter : INotifyCompletion
{
    private readonly Lock _lock = new();
    private volatile bool _isDone;
    private Exception? _exception;
    private Action? _continuation;

    /// <summary>False on other threads: one that asks only after the end would otherwise go on where it is.</summary>
    public bool IsCompleted => _isDone && AsyncUtils.IsInMainThread();

    public void OnCompleted(Action continuation)
    {
        lock (_lock)
        {
            Assert(_continuation is null);
            _continuation = continuation;
            if (!_isDone) return;
        }

        RoutineAwaitExtensions.RunOnMainScheduler(continuation);
    }

    public void Complete(Exception? error)
    {
        Action? continuation;
        lock (_lock)
        {
            Assert(!_isDone);
            _exception = error;
            continuation = _continuation;
            _isDone = true;
        }

        if (continuation is not null) RoutineAwaitExtensions.RunOnMainScheduler(continuation);
    }

    public void GetResult()
    {
        Assert(_isDone);
        if (_exception is not null) ExceptionDispatchInfo.Throw(_exception);
    }

    private protected void AssertRunning() => Assert(!_isDone);

    private static void Assert(bool holds)
    {
        if (!holds)
            throw new InvalidOperationException($"An awaiter of {nameof(RoutineAwaitExtensions)} was used out of turn.");
    }
}

public sealed class SimpleRoutineAwaiter<T> : SimpleRoutineAwaiter
{
    private T? _result;

    public void Complete(T? result, Exception? error)
    {
        AssertRunning();
        _result = result;
        Complete(error);
    }

    public new T GetResult()
    {
        base.GetResult();
        return _result!;
    }
}
