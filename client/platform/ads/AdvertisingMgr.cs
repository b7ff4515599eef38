namespace Tidewarden.Client;

/// <summary>Rewarded films.</summary>
public sealed class AdvertisingMgr : ComponentSingleton<AdvertisingMgr>
{
    public bool IsAdvertisingEnable(string sceneType) => false;

    public void SetAuthStatus(int status)
    {
    }

    public void InitSdk()
    {
    }

    public void Show(SceneSubsidyData data, Action<bool, bool>? callback) => callback?.Invoke(false, false);

    /// <summary>The ad service's own test page. There is no service yet.</summary>
    public void ShowTestUI() => Debug.LogWithTag(nameof(AdvertisingMgr), nameof(ShowTestUI));
}
