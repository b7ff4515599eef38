namespace Tidewarden.UnitTests;

/// <summary>A service for ads that does what a test says, and nothing by itself.</summary>
internal sealed class ScriptedMediation : IMediationSdk
{
    public event Action<string>? Initialized;
    public event Action<string>? RewardedVideoClicked;
    public event Action<string>? RewardedVideoClosed;
    public event Action<string>? RewardedVideoExpired;
    public event Action<string, string>? RewardedVideoLoadFailed;
    public event Action<string, string>? RewardedVideoFailedToPlay;
    public event Action<string>? RewardedVideoLeavingApplication;
    public event Action<string>? RewardedVideoLoaded;
    public event Action<string, string, float>? RewardedVideoReceivedReward;
    public event Action<string>? RewardedVideoShown;
    public event Action<AdConsentStatus, AdConsentStatus, bool>? ConsentStatusChanged;
    public event Action? ConsentDialogLoaded;
    public event Action<string>? ConsentDialogFailed;
    public event Action? ConsentDialogShown;
    public event Action<string, AdImpression>? ImpressionTracked;
    public event Action<string>? InterstitialLoaded;
    public event Action<string, string>? InterstitialFailed;
    public event Action<string>? InterstitialDismissed;
    public event Action<string>? InterstitialExpired;
    public event Action<string>? InterstitialShown;
    public event Action<string>? InterstitialClicked;

    public string Name => "Scripted";
    public bool IsInitialized { get; private set; }
    public bool ShouldShowConsentDialog { get; set; }
    public bool? IsGdprApplicable => null;
    public AdConsentStatus CurrentConsentStatus { get; private set; }
    public bool IsConsentDialogReady { get; set; }

    public bool HasFilm { get; set; }
    public string Unit { get; private set; } = "";

    /// <summary>When films and interstitials were asked for, in game seconds.</summary>
    public List<double> FilmRequests { get; } = [];
    public List<double> InterstitialRequests { get; } = [];

    public void Initialize(MediationConfig config)
    {
        IsInitialized = true;
        Unit = config.AdUnitId;
        Initialized?.Invoke(Unit);
    }

    public void LoadRewardedVideoPlugins(IReadOnlyList<string> units) { }

    public void LoadInterstitialPlugins(IReadOnlyList<string> units) { }

    public void EnableLocationSupport() { }

    public void RequestRewardedVideo(RewardedVideoRequest request) => FilmRequests.Add(Time.ExactNow);

    public bool HasRewardedVideo(string unit) => HasFilm;

    public void ShowRewardedVideo(string unit, string? customData = null) => HasFilm = false;

    public void RequestInterstitial(string unit, string keywords = "", string userDataKeywords = "") => InterstitialRequests.Add(Time.ExactNow);

    public void ShowInterstitial(string unit) { }

    public void LoadConsentDialog() { }

    public void ShowConsentDialog() => ConsentDialogShown?.Invoke();

    public void Raise(string what)
    {
        switch (what)
        {
            case "shown": RewardedVideoShown?.Invoke(Unit); break;
            case "seen": ImpressionTracked?.Invoke(Unit, new AdImpression("Group", null, "USD", "{}")); break;
            case "reward": RewardedVideoReceivedReward?.Invoke(Unit, "coins", 1); break;
            case "close": RewardedVideoClosed?.Invoke(Unit); break;
            case "failure": RewardedVideoFailedToPlay?.Invoke(Unit, "torn"); break;
            case "no-load": RewardedVideoLoadFailed?.Invoke(Unit, "empty"); break;
            case "loaded": RewardedVideoLoaded?.Invoke(Unit); break;
            case "expired": RewardedVideoExpired?.Invoke(Unit); break;
            case "consent": Consent(AdConsentStatus.Consented); break;
            case "interstitial": InterstitialLoaded?.Invoke(Unit); break;
            case "no-interstitial": InterstitialFailed?.Invoke(Unit, "empty"); break;
            default: throw new ArgumentException(what);
        }
    }

    private void Consent(AdConsentStatus status)
    {
        AdConsentStatus before = CurrentConsentStatus;
        CurrentConsentStatus = status;
        ShouldShowConsentDialog = false;
        ConsentStatusChanged?.Invoke(before, status, status == AdConsentStatus.Consented);
    }

    // None of these brings, plays or ends a film.
    public void RaiseTheRest()
    {
        RewardedVideoClicked?.Invoke(Unit);
        RewardedVideoLeavingApplication?.Invoke(Unit);
        ConsentDialogLoaded?.Invoke();
        ConsentDialogFailed?.Invoke("none");
        InterstitialClicked?.Invoke(Unit);
        InterstitialDismissed?.Invoke(Unit);
        InterstitialExpired?.Invoke(Unit);
        InterstitialShown?.Invoke(Unit);
    }
}
