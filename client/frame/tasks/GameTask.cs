namespace Tidewarden.Client;

/// <summary>
/// Something that wants the whole screen for a while. Its action starts the work, and the work must call
/// <see cref="Complete"/> when it ends: until then no other task starts.
/// </summary>
public sealed class GameTask(Action? action, int priority = 0, Func<bool>? condition = null)
{
    public GameTask(Action? action, Func<bool>? condition) : this(action, 0, condition)
    {
    }

    /// <summary>Higher runs first; see <see cref="TaskPriority"/>.</summary>
    public int Priority { get; set; } = priority;
    public Action? Action { get; set; } = action;

    /// <summary>Asked once a frame while the task waits.</summary>
    public Func<bool>? ExecutionCondition { get; set; } = condition;
    public string? TaskName { get; set; }

    public void SetTaskName(string name) => TaskName = name;

    public bool IsMeetCondition() => ExecutionCondition?.Invoke() ?? true;

    /// <summary>Queues the task; its action may run inside this call.</summary>
    public void Invoke() => TaskManager.Instance?.Invoke(this);

    /// <summary>Ends the task, or takes it out of the queue; the next one may start inside this call.</summary>
    public void Complete() => TaskManager.Instance?.Complete(this);
}
