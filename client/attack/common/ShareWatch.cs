namespace Tidewarden.Client;

/// <summary>Ends a round whose share or offer took the player out of the game and never reported back.</summary>
internal sealed class ShareWatch(Component round, Action leave)
{
    private const float PatienceSeconds = 5;

    public bool IsSharing { get; set; }

    public void Cancel() => round.CancelCalls(nameof(DelayEnsureCallback));

    public void OnApplicationPause(bool paused)
    {
        Debug.Log($"{round.GetType().Name} OnApplicationPause:{paused}");
        Cancel();
        if (!paused && round.IsRunning) round.After(PatienceSeconds, DelayEnsureCallback, nameof(DelayEnsureCallback));
    }

    private void DelayEnsureCallback()
    {
        if (round.IsRunning && IsSharing) Log.Guard(leave);
    }
}
