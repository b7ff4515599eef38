using System.Text;

namespace Tidewarden.Client;

/// <summary>
/// The notice board through which features tell each other what happened. Main thread only.
/// Subscribe through a <see cref="Listeners"/>, which cannot leak.
/// </summary>
public static class EventCenter
{
    private readonly record struct Change(bool Add, string Name, Action<object?> Handler);

    private static readonly List<string> s_invoking = new(8);
    private static readonly List<Change> s_deferred = new(64);
    private static Dictionary<string, List<Action<object?>>>? s_listeners = new(256);

    static EventCenter() => World.Resetting += () =>
    {
        s_listeners = new(256);
        s_invoking.Clear();
        s_deferred.Clear();
    };

    /// <summary>The name of every event, for whoever watches the game from outside. <see cref="RemoveAll"/> leaves it alone.</summary>
    public static event Action<string>? Raised;

    /// <summary>A handler is registered at most once. During a dispatch of that event, this takes effect when the dispatch ends.</summary>
    public static void AddListener(string name, Action<object?>? handler)
    {
        if (handler == null || s_listeners == null) return;
        if (s_invoking.Contains(name))
        {
            s_deferred.Add(new Change(true, name, handler));
            return;
        }
        if (!s_listeners.TryGetValue(name, out List<Action<object?>>? handlers)) s_listeners[name] = handlers = [];
        if (!handlers.Contains(handler)) handlers.Add(handler);
    }

    /// <summary>During a dispatch of that event, the handler still gets its turn.</summary>
    public static void RemoveListener(string name, Action<object?>? handler)
    {
        if (handler == null || s_listeners == null) return;
        if (s_invoking.Contains(name)) s_deferred.Add(new Change(false, name, handler));
        else s_listeners.GetValueOrDefault(name)?.Remove(handler);
    }

    /// <summary>Calls the handlers in the order in which they were added. One that throws is logged and the others go on.</summary>
    /// <exception cref="InvalidOperationException">The event is raised from inside its own dispatch.</exception>
    public static void Invoke(string? name, object? argument = null)
    {
        if (name == null || s_listeners == null) return;
        Raised?.Invoke(name);
        if (s_invoking.Contains(name))
            throw new InvalidOperationException("cyclic invocation of an event will lead to an application anr: " + name);

        s_invoking.Add(name);
        try
        {
            if (s_listeners.TryGetValue(name, out List<Action<object?>>? handlers) && handlers.Count > 0)
                Dispatch(name, handlers, argument);
        }
        finally
        {
            s_invoking.Remove(name);
            ApplyDeferred(name);
        }
    }

    /// <summary>Drops the listeners of the previous login.</summary>
    public static void RemoveAll()
    {
        if (s_listeners == null) return;
        DropListeners();
        s_listeners = new(256);
        s_invoking.Clear();
        s_deferred.Clear();
        Debug.Log("remove all event listeners");
    }

    /// <summary>From here on the bus ignores everything.</summary>
    public static void ClearOnApplicationQuit()
    {
        DropListeners();
        s_listeners = null;
    }

    private static void DropListeners()
    {
        // Emptied, not only forgotten: a dispatch under way must not go on calling them.
        if (s_listeners == null) return;
        foreach (List<Action<object?>> handlers in s_listeners.Values) handlers.Clear();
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
        for (int i = 0; i < s_deferred.Count; i++)
        {
            Change change = s_deferred[i];
            if (change.Name != name) continue;
            s_deferred.RemoveAt(i--);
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
        if (name is EventNames.OpenWindow or EventNames.CloseWindow && argument is BackInfo window) Debug.Log("uiName:" + window.name);
    }
}
