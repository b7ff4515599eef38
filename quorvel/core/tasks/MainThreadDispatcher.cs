using System.Collections.Concurrent;

namespace Quorvel;

/// <summary>Brings an await that began on the main thread back to it. The thread is the host's, so it is only borrowed.</summary>
internal sealed class MainThreadDispatcher(ConcurrentQueue<Action> queue) : SynchronizationContext
{
    private volatile bool _closed;

    public override void Post(SendOrPostCallback d, object? state)
    {
        if (!_closed) queue.Enqueue(() => d(state));
    }

    public Visit Enter()
    {
        var visit = new Visit(Current);
        SetSynchronizationContext(this);
        return visit;
    }

    public void Close() => _closed = true;

    public readonly struct Visit(SynchronizationContext? before) : IDisposable
    {
        public void Dispose() => SetSynchronizationContext(before);
    }
}
