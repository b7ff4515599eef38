using System.Globalization;

namespace Quorvel;

/// <summary>The answers of a desktop.</summary>
internal sealed class QuorvelCoreNativeEditorImpl : IQuorvelCoreNative
{
    private const string DeviceIdKey = "__WF_DEVICE_ID__";

    public string GetApplicationVersionName() => QuorvelRuntime.Host.Facts.VersionName;

    public long GetApplicationVersionCode() => QuorvelRuntime.Host.Facts.VersionCode;

    public string ReadApplicationMetaData(string name) => name == "wf_channel" ? "Editor" : "";

    public long GetUptime() => WFTimeUtils.CurrentUnixMs();

    public bool GetHasNavigationBar() => false;

    public string GetAttributionId() => "";

    public string GetAdverticingIdInfo() => "";

    public string GetHardwareInfo() => "";

    public string GetCachedDeviceId()
    {
        if (QuorvelRuntime.Host.GetString(DeviceIdKey) is { Length: > 0 } stored) return stored;
        string drawn = new Random(unchecked((int)WFTimeUtils.CurrentUnixMs())).Next().ToString(CultureInfo.InvariantCulture);
        SetCachedDeviceId(drawn);
        return drawn;
    }

    public void SetCachedDeviceId(string? deviceId)
    {
        if (!string.IsNullOrEmpty(deviceId)) QuorvelRuntime.Host.SetString(DeviceIdKey, deviceId);
    }
}
