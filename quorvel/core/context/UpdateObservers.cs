namespace Quorvel;

/// <summary>The per-frame observers. They may come and go on any thread, also during a pass, which then takes effect after it.</summary>
internal sealed class UpdateObservers(WFLogger logger)
{
    private readonly Lock _lock = new();
    private readonly List<IOnUpdateObserver> _observers = [];
    private readonly List<(IOnUpdateObserver Observer, bool Wanted)> _pending = [];
    private bool _isUpdateRunning;

    public void Set(IOnUpdateObserver observer, bool wanted)
    {
        lock (_lock)
        {
            if (!_isUpdateRunning)
            {
                Apply(observer, wanted);
            }
            else if (!_pending.Contains((observer, wanted)))
            {
                _pending.Remove((observer, !wanted));
                _pending.Add((observer, wanted));
            }
        }
    }

    public void Run()
    {
        lock (_lock) _isUpdateRunning = true;
        for (int i = 0; i < _observers.Count; i++) logger.Guard(_observers[i], static observer => observer.OnUpdate());
        lock (_lock)
        {
            foreach ((IOnUpdateObserver observer, bool wanted) in _pending) Apply(observer, wanted);
            _pending.Clear();
            _isUpdateRunning = false;
        }
    }

    public void Clear()
    {
        lock (_lock)
        {
            _observers.Clear();
            _pending.Clear();
        }
    }

    private void Apply(IOnUpdateObserver observer, bool wanted)
    {
        if (!wanted) _observers.Remove(observer);
        else if (!_observers.Contains(observer)) _observers.Add(observer);
    }
}
