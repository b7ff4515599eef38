namespace Quorvel;

public enum NetReachability { NotReachable, ViaCarrierData, ViaLocalArea }

public delegate void OnNetworkReachabilityChange(NetReachability reachability);

/// <summary>Looks at the network every 60 frames while it watches, tells of changes, and lets work wait for the network.</summary>
public sealed class WFNetworkWatcher : IOnUpdateObserver
{
    public const int NETWORK_CHECK_INTERVAL_FRAMES = 60;

    private static readonly WFLogger s_logger = WFLogger.GetLogger<WFNetworkWatcher>();

    // Shared by all who wait. Only the main thread touches it.
    private TaskCompletionSource? _networkAvaliable;
    private bool _isInitialized;
    private int _count;
    private NetReachability _lastReachability;

    private WFNetworkWatcher()
    {
        s_logger.Verbose("create instance");
        if (!AsyncUtils.IsInMainThread()) return; // then the first check takes the first look
        _lastReachability = QuorvelRuntime.Host.Reachability;
        _isInitialized = true;
        s_logger.Verbose($"current reachability {_lastReachability}");
    }

    /// <summary>Raised on the main thread.</summary>
    public event OnNetworkReachabilityChange? ReachabilityChangeEvent;

    public static WFNetworkWatcher Instance => WFSingleton.GetInstance(static _ => new WFNetworkWatcher());

    public void StartWatch() => QuorvelContext.Instance.ScheduleUpdate(this);

    public void StopWatch() => QuorvelContext.Instance.UnscheduleUpdate(this);

    public bool IsNetworkAvaliable() => QuorvelRuntime.Host.Reachability != NetReachability.NotReachable;

    public void OnUpdate()
    {
        _count = (_count + 1) % NETWORK_CHECK_INTERVAL_FRAMES;
        if (_count != 0) return;

        NetReachability now = QuorvelRuntime.Host.Reachability;
        bool changed = _isInitialized && now != _lastReachability;
        _lastReachability = now;
        _isInitialized = true;
        if (changed)
        {
            s_logger.Debug($"NotifyReachabilityChange -> {now}");
            ReachabilityChangeEvent?.Invoke(now);
        }

        if (now == NetReachability.NotReachable || _networkAvaliable is not { } waited) return;
        s_logger.Verbose("Notify done source -> ");
        _networkAvaliable = null;
        waited.SetResult();
    }

    /// <summary>Ends when the network is reachable. The token counts only at the start, and then ends it without an error.</summary>
    public async Task WaitAvaliable(CancellationToken token)
    {
        if (!AsyncUtils.IsInMainThread())
        {
            s_logger.Verbose("to main thread");
            await Awaiters.WaitForMainThread;
        }

        if (IsNetworkAvaliable())
        {
            s_logger.Debug("Network is reachable");
        }
        else if (token.IsCancellationRequested)
        {
            s_logger.Debug("Cancel is requested");
        }
        else
        {
            s_logger.Debug(_networkAvaliable is null ? "create source" : "reuse source");
            _networkAvaliable ??= new TaskCompletionSource();
            s_logger.Debug("wait done source");
            await _networkAvaliable.Task;
        }
    }
}
