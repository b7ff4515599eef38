namespace Quorvel;

/// <summary>What only the operating system knows.</summary>
public interface IQuorvelCoreNative
{
    string GetApplicationVersionName();

    long GetApplicationVersionCode();

    /// <summary>Null when the app declares no such entry.</summary>
    string? ReadApplicationMetaData(string name);

    /// <summary>Milliseconds. The one operation that is called from any thread.</summary>
    long GetUptime();

    bool GetHasNavigationBar();

    string? GetAttributionId();

    /// <summary>A JSON object, or empty.</summary>
    string? GetAdverticingIdInfo();

    /// <summary>A JSON object, or empty.</summary>
    string? GetHardwareInfo();

    string? GetCachedDeviceId();

    void SetCachedDeviceId(string? deviceId);
}

public static class QuorvelCoreNative
{
    public static IQuorvelCoreNative Instance => WFSingleton.GetInstance<IQuorvelCoreNative>(static _ =>
        QuorvelRuntime.Host.Android is null ? new QuorvelCoreNativeEditorImpl() : new QuorvelCoreNativeAndroidImpl());
}
