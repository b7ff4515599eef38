namespace Quorvel;

public interface IOnUpdateObserver
{
    /// <summary>Once a frame, on the main thread.</summary>
    void OnUpdate();
}

/// <summary>Base of plug-ins. The context makes them, so each needs a public constructor without parameters.</summary>
public abstract class WFPlugin : IOnUpdateObserver
{
    protected readonly WFLogger _logger;

    protected WFPlugin() => _logger = WFLogger.GetLogger(this);

    public virtual void Initialize() { }

    public virtual void Destroy() { }

    public virtual void OnStart() { }

    /// <summary>Only between <see cref="ScheduleUpdate"/> and <see cref="UnscheduleUpdate"/>.</summary>
    public virtual void OnUpdate() { }

    public virtual void OnApplicationFocus(bool focusState) { }

    public virtual void OnApplicationPause(bool pauseStatus) { }

    protected void ScheduleUpdate() => QuorvelContext.Instance.ScheduleUpdate(this);

    protected void UnscheduleUpdate() => QuorvelContext.Instance.UnscheduleUpdate(this);

    protected void InvokeWithTryCatch(Action action) => _logger.Guard(action);
}
