using System.Drawing;

namespace Quorvel;

/// <summary>Describes device, app and moment for the login and the record files. Each call gives a new message, from any thread.</summary>
internal static class DeviceInfoCollector
{
    public static async Task<DeviceInfo> GetDeviceInfo()
    {
        SystemFacts facts = await Facts();
        return new DeviceInfo
        {
            OSVersion = facts.OperatingSystem,
            Model = facts.Model,
            SDKInt = (uint)await WFDeviceInfo.AndroidSDKInt,
            OSType = OSType.Android,
            IDFV = "N/A",
            CPUInfo = await GetCPUInfo(),
            MemoryInfo = await GetMemoryInfo(),
            ScreenInfo = await GetScreenInfo(),
        };
    }

    public static async Task<CPUInfo> GetCPUInfo()
    {
        SystemFacts facts = await Facts();
        return new CPUInfo
        {
            CoreNum = facts.ProcessorCount,
            MaxFreq = (long)facts.ProcessorMegahertz << 20,
            ArchType = await WFDeviceInfo.CPUArchType,
        };
    }

    public static async Task<MemoryInfo> GetMemoryInfo() => new() { MemTotal = (await Facts()).MemoryMegabytes };

    public static async Task<ScreenInfo> GetScreenInfo()
    {
        SystemFacts facts = await Facts();
        RectangleF safe = facts.SafeArea;
        return new ScreenInfo
        {
            ResWidth = facts.Resolution.Width,
            ResHeight = facts.Resolution.Height,
            DensityDPI = (long)facts.DotsPerInch,
            InsetLeft = (long)safe.X,
            InsetTop = (long)(safe.Y + safe.Height),
            InsetWidth = (long)safe.Width,
            InsetHeight = (long)safe.Height,
            HasCutout = safe.Size != facts.Resolution,
            HasNavigationBar = await WFDeviceInfo.HasNavigationBar,
        };
    }

    public static async Task<AppInfo> GetAppInfo() => new()
    {
        VersionCode = await WFDeviceInfo.ApplicationVersionCode,
        VersionName = await WFDeviceInfo.ApplicationVersionName ?? "",
        ChannelID = await WFDeviceInfo.ReadApplicationMetaData("wf_channel", "unknown"),
        SDKVersion = NetStatPlugin.VERSION_NAME,
    };

    public static Task<RuntimeInfo> GetRuntimeInfo()
    {
        return AsyncUtils.OnMainThread(() =>
        {
            IQuorvelHost host = QuorvelRuntime.Host;
            string locale = host.Facts.Locale;
            return new RuntimeInfo
            {
                Language = LanguageNames.Of(locale),
                NetworkType = host.Reachability switch
                {
                    NetReachability.ViaLocalArea => NetworkType.Wifi,
                    NetReachability.ViaCarrierData => NetworkType.Mobile,
                    NetReachability.NotReachable => NetworkType.None,
                },
                Locale = locale,
                TimeZone = host.Clock.LocalTimeZone.BaseUtcOffset.Hours,
                GameUID = NetStatPlugin.PlayerID ?? "",
            };
        });
    }

    private static Task<SystemFacts> Facts() => AsyncUtils.OnMainThread(() => QuorvelRuntime.Host.Facts);
}
