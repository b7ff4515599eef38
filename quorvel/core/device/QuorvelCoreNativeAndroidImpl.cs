namespace Quorvel;

/// <summary>Asks the library's own Android class.</summary>
internal sealed class QuorvelCoreNativeAndroidImpl : IQuorvelCoreNative
{
    public const string QuorvelCoreNativeClassName = "com.wrenfield.quorvel.core.QuorvelCoreNative";

    public string GetApplicationVersionName() => Call<string>("getApplicationVersionName");

    public long GetApplicationVersionCode() => Call<long>("getApplicationVersionCode");

    public string? ReadApplicationMetaData(string name) => Call<string?>("readApplicationMetaData", name);

    public long GetUptime() => WFNativeUtils.WrapJNIHandle("android.os.SystemClock", static clock => clock.CallStatic<long>("elapsedRealtime"));

    public bool GetHasNavigationBar() => Call<bool>("hasNavigationBar");

    public string? GetAttributionId() => Call<string?>("getAttributionId");

    public string? GetAdverticingIdInfo() => Call<string?>("getAdvertisingIdInfo");

    public string? GetHardwareInfo() => Call<string?>("getHardwareInfo");

    public string? GetCachedDeviceId() => Call<string?>("getCachedDeviceId");

    public void SetCachedDeviceId(string? deviceId) =>
        WFNativeUtils.WrapJNIHandle(QuorvelCoreNativeClassName, native => native.CallStatic("setCachedDeviceId", deviceId ?? ""));

    private static T Call<T>(string method, params object[] arguments) =>
        WFNativeUtils.WrapJNIHandle(QuorvelCoreNativeClassName, native => native.CallStatic<T>(method, arguments));
}
