using System.Text;

namespace Tidewarden.Client;

/// <summary>
/// The notice board through which features tell each other what happened. Main thread only.
/// Subscribe through a <see cref="Listeners"/>, which cannot leak.
/// </summary>
public static class EventCenter
{
    private readonly record struct Change(bool Add, string Name, Action<object?> Handler);

    private static readonly List<string> Invoking = new(8);
    private static readonly List<Change> Deferred = new(64);
    private static Dictionary<string, List<Action<object?>>>? _listeners = new(256);

    static EventCenter()
    {
        World.Resetting += () =>
        {
            _listeners = new(256);
            Invoking.Clear();
            Deferred.Clear();
        };
    }

    /// <summary>The name of every event, for whoever watches the game from outside. <see cref="RemoveAll"/> leaves it alone.</summary>
    public static event Action<string>? Raised;

    /// <summary>A handler is registered at most once. During a dispatch of that event, this takes effect when the dispatch ends.</summary>
    public static void AddListener(string name, Action<object?>? handler)
    {
        if (handler == null || _listeners == null) return;
        if (Invoking.Contains(name))
        {
            Deferred.Add(new Change(Add: true, name, handler));
            return;
        }
        if (!_listeners.TryGetValue(name, out List<Action<object?>>? handlers)) _listeners[name] = handlers = [];
        if (!handlers.Contains(handler)) handlers.Add(handler);
    }

    /// <summary>During a dispatch of that event, the handler still gets its turn.</summary>
    public static void RemoveListener(string name, Action<object?>? handler)
    {
        if (handler == null || _listeners == null) return;
        if (Invoking.Contains(name)) Deferred.Add(new Change(Add: false, name, handler));
        else _listeners.GetValueOrDefault(name)?.Remove(handler);
    }

    /// <summary>Calls the handlers in the order in which they were added. One that throws is logged and the others go on.</summary>
    /// <exception cref="InvalidOperationException">The event is raised from inside its own dispatch.</exception>
    public static void Invoke(string? name, object? argument = null)
    {
        if (name == null || _listeners == null) return;
        Raised?.Invoke(name);
        if (Invoking.Contains(name))
            throw new InvalidOperationException("cyclic invocation of an event will lead to an application anr: " + name);

        Invoking.Add(name);
        try
        {
            if (_listeners.TryGetValue(name, out List<Action<object?>>? handlers) && handlers.Count > 0)
                Dispatch(name, handlers, argument);
        }
        finally
        {
            Invoking.Remove(name);
            ApplyDeferred(name);
        }
    }

    /// <summary>Drops the listeners of the previous login.</summary>
    public static void RemoveAll()
    {
        if (_listeners == null) return;
        DropListeners();
        _listeners = new(256);
        Invoking.Clear();
        Deferred.Clear();
        Debug.Log("remove all event listeners");
    }

    /// <summary>From here on the bus ignores everything.</summary>
    public static void ClearOnApplicationQuit()
    {
        DropListeners();
        _listeners = null;
    }

    private static void DropListeners()
    {
        // Emptied, not only forgotten: a dispatch under way must not go on calling them.
        if (_listeners == null) return;
        foreach (List<Action<object?>> handlers in _listeners.Values) handlers.Clear();
    }

    private static void Dispatch(string name, List<Action<object?>> handlers, object? argument)
    {
        if (Debug.enabled) LogDispatch(name, handlers, argument);
        for (int i = 0; i < handlers.Count; i++)
        {
            try
            {
                handlers[i](argument);
            }
            catch (Exception exception)
            {
                Debug.LogError("exception raise on invoke event:" + name);
                Debug.LogException(exception);
            }
        }
    }

    private static void ApplyDeferred(string name)
    {
        int i = 0;
        while (i < Deferred.Count)
        {
            Change change = Deferred[i];
            if (change.Name != name)
            {
                i++;
                continue;
            }
            Deferred.RemoveAt(i);
            if (change.Add) AddListener(name, change.Handler);
            else RemoveListener(name, change.Handler);
        }
    }

    private static void LogDispatch(string name, List<Action<object?>> handlers, object? argument)
    {
        var text = new StringBuilder($"eventcenter invoke event, event={name}, listener count={handlers.Count}:");
        foreach (Action<object?> handler in handlers)
        {
            Delegate callback = Listeners.CallbackOf(handler);
            if (callback.Target != null) text.Append($"\n{callback.Target}.{callback.Method.Name}");
        }
        Debug.Log(text);
        if (name is EventNames.OpenWindow or EventNames.CloseWindow && argument is BackInfo window)
            Debug.Log("uiName:" + window.name);
    }
}
