namespace Tidewarden.Client;

/// <summary>Sits on an effect, and switches it off on machines below a certain quality level.</summary>
public sealed class DeviceEffectSupportUtils : Component
{
    [Bound] private DeviceQuality.Level _lowestQuality = DeviceQuality.Level.Low;

    public static bool IsDeviceSupportEffect(DeviceQuality.Level lowestSupportQuality) => DeviceQuality.level >= lowestSupportQuality;

    protected override void Awake() => Node.SetActive(IsDeviceSupportEffect(_lowestQuality));
}
