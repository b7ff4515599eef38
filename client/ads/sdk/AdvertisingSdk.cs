namespace Tidewarden.Client;

/// <summary>
/// Stands between <see cref="AdvertisingMgr"/> and a service for ads. By itself it has a film ready at all times and never plays one.
/// </summary>
public class AdvertisingSdk
{
    /// <summary>The error of the last load that failed.</summary>
    public string? LoadedAdFailMsg { get; protected set; }

    /// <summary>Of the last ad that was seen.</summary>
    public ADRevenueData RevenueData { get; } = new();

    public static AdvertisingSdk CreateSdk() => new MediationAdvertising(DesktopMediation.Instance);

    /// <param name="hasAuth">The player has agreed, or does not have to.</param>
    public virtual void Init(bool hasAuth) { }

    /// <summary>Loads a film, for whichever scene.</summary>
    public virtual void RequestAd(string sceneType) { }

    public virtual bool IsAdEnable(string sceneType) => true;

    public virtual void ShowRewardedAd(string sceneType) { }

    public virtual void RequestInterstitialAd(string sceneType) { }

    public virtual bool IsInterstitialAdEnable(string sceneType) => true;

    public virtual void ShowInterstitialAd(string sceneType) { }

    public virtual bool IsAdExpire(string sceneType) => false;

    public virtual void OnLogout() { }

    public virtual bool NeedAskAuth() => AdvertisingMgr.Instance.NeedAskAuth();

    /// <summary>Asks the player, and plays the film afterwards whatever the answer.</summary>
    public virtual void RequestUserAuth() =>
        CoroutineProxy.Start(UIConfirmOption.Show(Language.GetText("Advertising.ConfirmTips.AskAuth"), OnRequestUserAuthResult));

    public virtual void ShowTestUI() { }

    public void OnRequestUserAuthResult(bool isAgree)
    {
        Init(isAgree);
        AdvertisingMgr.Instance.PlayRewardedAdWithAskAuth(isAgree);
    }

    public void SetAdRevenueData(string adgroup, float revenue, string currency) => RevenueData.SetData(adgroup, revenue, currency);
}
