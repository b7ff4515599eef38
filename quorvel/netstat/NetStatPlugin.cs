namespace Quorvel;

/// <summary>Measures how the app's connections behave, and ships the measurements to the platform service.</summary>
public sealed class NetStatPlugin : WFPlugin
{
    public const string VERSION_NAME = "0.0.1";
    public const int VERSION_CODE = 1;

    static NetStatPlugin() => QuorvelRuntime.Resetting += () => PlayerID = null;

    /// <summary>Null while nobody is signed in.</summary>
    public static string? PlayerID { get; private set; }

    public override void Initialize()
    {
        _logger.Verbose("initialize");
        WFNetworkWatcher.Instance.StartWatch();
        ScheduleUpdate();
    }

    public override void Destroy()
    {
        _logger.Verbose("destroy");
        WFNetworkWatcher.Instance.StopWatch();
        NetStatWorkProcess.DestroyInstance();
        UnscheduleUpdate();
    }

    public override void OnStart()
    {
        if (QuorvelContext.CGI_ROOT != "") NetStatWorkProcess.Instance.Start();
    }

    public override void OnUpdate() => GetLongConnectionStat().CheckInterval();

    public override void OnApplicationFocus(bool focusState) => GetLongConnectionStat().ResetInterval();

    public override void OnApplicationPause(bool pauseStatus) => GetLongConnectionStat().ForceFlushAll();

    public void OnUserLogin(string uid)
    {
        if (!NetStatConfig.IsStatEnabled || uid == PlayerID) return;
        PlayerID = uid;
        NetStatInfoWriter.WriteCurrentRuntimeInfo();
    }

    public void OnUserLogout() => PlayerID = null;

    public NetStat4LongConn GetLongConnectionStat() => WFSingleton.GetInstance<NetStat4LongConn>();

    public NetStat4ShortConn GetShortConnectionStat() => WFSingleton.GetInstance<NetStat4ShortConn>();
}
