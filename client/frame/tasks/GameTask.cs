namespace Tidewarden.Client;

/// <summary>Something that wants the whole screen for a while. It has it until its routine ends, however that ends.</summary>
/// <param name="action">Starts the work. The task is over at once when it returns no routine.</param>
public sealed class GameTask(Func<IEnumerator?> action, int priority = 0, Func<bool>? condition = null)
{
    public GameTask(Func<IEnumerator?> action, Func<bool>? condition) : this(action, 0, condition)
    {
    }

    /// <summary>A task that is over as soon as the call returns.</summary>
    public GameTask(Action call, int priority = 0, Func<bool>? condition = null) : this(() => Call(call), priority, condition)
    {
    }

    /// <inheritdoc cref="GameTask(Action, int, Func{bool}?)"/>
    public GameTask(Action call, Func<bool>? condition) : this(call, 0, condition)
    {
    }

    /// <summary>Higher runs first; see <see cref="TaskPriority"/>.</summary>
    public int Priority { get; set; } = priority;
    public Func<IEnumerator?> Action { get; } = action;

    /// <summary>Asked once a frame while the task waits.</summary>
    public Func<bool>? ExecutionCondition { get; set; } = condition;
    public string? TaskName { get; set; }

    public void SetTaskName(string name) => TaskName = name;

    public bool IsMeetCondition() => ExecutionCondition?.Invoke() ?? true;

    /// <summary>Queues the task; its action may run inside this call.</summary>
    public void Invoke() => TaskManager.Instance?.Invoke(this);

    /// <summary>Takes the task out of the queue. One that runs gives the screen back early, and its routine goes on without it.</summary>
    public void Complete() => TaskManager.Instance?.Complete(this);

    private static IEnumerator? Call(Action call)
    {
        call();
        return null;
    }
}
