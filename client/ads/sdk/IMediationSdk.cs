namespace Tidewarden.Client;

/// <summary>
/// What the game asks of the service that fetches and plays ads. A unit is a place for ads, known by 32 hex digits. All events come on the main
/// thread.
/// </summary>
public interface IMediationSdk
{
    event Action<string>? Initialized;
    event Action<string>? RewardedVideoClicked;
    event Action<string>? RewardedVideoClosed;
    event Action<string>? RewardedVideoExpired;
    event Action<string, string>? RewardedVideoLoadFailed;
    event Action<string, string>? RewardedVideoFailedToPlay;
    event Action<string>? RewardedVideoLeavingApplication;
    event Action<string>? RewardedVideoLoaded;

    /// <summary>The unit, the reward's text and its amount.</summary>
    event Action<string, string, float>? RewardedVideoReceivedReward;

    event Action<string>? RewardedVideoShown;

    /// <summary>The old status, the new one, and whether personal information may be collected.</summary>
    event Action<AdConsentStatus, AdConsentStatus, bool>? ConsentStatusChanged;

    event Action? ConsentDialogLoaded;
    event Action<string>? ConsentDialogFailed;
    event Action? ConsentDialogShown;
    event Action<string, AdImpression>? ImpressionTracked;
    event Action<string>? InterstitialLoaded;
    event Action<string, string>? InterstitialFailed;
    event Action<string>? InterstitialDismissed;
    event Action<string>? InterstitialExpired;
    event Action<string>? InterstitialShown;
    event Action<string>? InterstitialClicked;

    /// <summary>The service's own name, which also stands in the keywords of a request.</summary>
    string Name { get; }

    bool IsInitialized { get; }
    bool ShouldShowConsentDialog { get; }

    /// <summary>Null while it is not known.</summary>
    bool? IsGdprApplicable { get; }

    AdConsentStatus CurrentConsentStatus { get; }
    bool IsConsentDialogReady { get; }

    void Initialize(MediationConfig config);

    void LoadRewardedVideoPlugins(IReadOnlyList<string> units);

    void LoadInterstitialPlugins(IReadOnlyList<string> units);

    void EnableLocationSupport();

    void RequestRewardedVideo(RewardedVideoRequest request);

    bool HasRewardedVideo(string unit);

    void ShowRewardedVideo(string unit, string? customData = null);

    void RequestInterstitial(string unit, string keywords = "", string userDataKeywords = "");

    void ShowInterstitial(string unit);

    void LoadConsentDialog();

    void ShowConsentDialog();
}

public enum AdConsentStatus { Unknown, Denied, DoNotTrack, PotentialWhitelist, Consented }

public sealed record MediationConfig(string AdUnitId, int LogLevel, IReadOnlyList<string> Networks, bool AllowLegitimateInterest)
{
    public override string ToString() =>
        $"unit = {AdUnitId}, logLevel = {LogLevel}, networks = {string.Join(", ", Networks)}, legitimateInterest = {AllowLegitimateInterest}";
}

/// <param name="Latitude">99999 for no location; so is the longitude.</param>
public sealed record RewardedVideoRequest(
    string Unit, string Keywords, string UserDataKeywords, double Latitude, double Longitude, string CustomerId);

/// <summary>An ad has been seen.</summary>
/// <param name="PublisherRevenue">What it earned; a service does not always say.</param>
/// <param name="Json">All that the service tells of it.</param>
public sealed record AdImpression(string AdGroupName, double? PublisherRevenue, string Currency, string Json);
