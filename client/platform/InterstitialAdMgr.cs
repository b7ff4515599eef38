namespace Tidewarden.Client;

/// <summary>Full-screen ads at the exits of some screens. No player is in a group that sees them.</summary>
public sealed class InterstitialAdMgr : ComponentSingleton<InterstitialAdMgr>
{
    public int GetUserGroupId() => -1;

    public InterstitialInfo? GetInterstitialInfo() => null;

    public void ShowInterstitialAd(string sceneType) => Debug.LogWithTag(nameof(InterstitialAdMgr), "ShowInterstitialAd " + sceneType);
}
