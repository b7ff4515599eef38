namespace Tidewarden.Client;

/// <summary>On an effect that weak machines do without.</summary>
public sealed class DeviceEffectSupportUtils : Component
{
    [Bound] private DeviceQuality.Level _lowestQuality = DeviceQuality.Level.Low;

    public static bool IsDeviceSupportEffect(DeviceQuality.Level lowestSupportQuality) => DeviceQuality.level >= lowestSupportQuality;

    protected override void Awake() => Node.SetActive(IsDeviceSupportEffect(_lowestQuality));
}
