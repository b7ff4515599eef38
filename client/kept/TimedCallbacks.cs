namespace Tidewarden.Client;

/// <summary>Calls back after a time, by a clock of the subclass's choice: one callback a frame at most, the one due first.</summary>
public abstract class TimedCallbacks : Component
{
    [Bound] public bool ClearOnDisable = true;

    private readonly List<(Action Callback, double Due)> _waiting = [];

    protected abstract double Now { get; }

    public void Clear() => _waiting.Clear();

    /// <summary>A delay of 0 or less is ignored; a callback that waits already gets the new time.</summary>
    public void AddEvent(Action callback, double delay)
    {
        if (delay <= 0) return;
        int known = _waiting.FindIndex(entry => entry.Callback == callback);
        if (known >= 0) _waiting[known] = (callback, Now + delay);
        else _waiting.Add((callback, Now + delay));
    }

    protected static T AddEvent<T>(Node node, Action callback, double delay) where T : TimedCallbacks, new()
    {
        T timer = node.GetBelow<T>() ?? node.Add<T>();
        timer.AddEvent(callback, delay);
        return timer;
    }

    protected override void Update()
    {
        if (_waiting.Count == 0) return;
        int next = 0;
        for (int i = 1; i < _waiting.Count; i++)
            if (_waiting[i].Due <= _waiting[next].Due) next = i;
        (Action callback, double due) = _waiting[next];
        if (Now < due) return;

        // Removed first: the callback may ask to be called again, or throw.
        _waiting.RemoveAt(next);
        callback();
    }

    protected override void OnDisable()
    {
        if (ClearOnDisable) Clear();
    }
}

/// <summary>Counts game seconds, which stand still while the game is paused.</summary>
public sealed class GameTimeCallback : TimedCallbacks
{
    protected override double Now => Time.ExactNow;

    /// <summary>Uses the timer on or below the node, or adds one.</summary>
    public static GameTimeCallback AddEvent(Node node, Action callback, double delay) => AddEvent<GameTimeCallback>(node, callback, delay);
}

/// <summary>Counts the device's seconds, which go on while the game is paused.</summary>
public sealed class OntimeCallback : TimedCallbacks
{
    protected override double Now => NewDays.LocalTimeStamp;

    /// <summary>Uses the timer on or below the node, or adds one.</summary>
    public static OntimeCallback AddEvent(Node node, Action callback, long delay) => AddEvent<OntimeCallback>(node, callback, delay);
}
