namespace Tidewarden.Client;

/// <summary>Rewarded videos.</summary>
public sealed class AdvertisingMgr : ComponentSingleton<AdvertisingMgr>
{
    /// <summary>The ad service's own test page. There is no service yet.</summary>
    public void ShowTestUI() => Debug.LogWithTag(nameof(AdvertisingMgr), nameof(ShowTestUI));
}
