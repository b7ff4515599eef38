namespace Tidewarden.Client;

/// <summary>
/// Stands in for a mediation service. Its ads come from the game's own server and are acted by <see cref="AdPlayer"/>; nothing that would tell
/// players apart is sent, whatever they answer on the consent sheet.
/// </summary>
public sealed class DesktopMediation : PlainSingleton<DesktopMediation>, IMediationSdk
{
    private const string ConsentKey = "Desktop.AdConsent";
    private const string RewardText = "reward";
    private const float TimeoutSeconds = 20;

    private readonly Dictionary<string, Ad> _loaded = [];

    public event Action<string>? Initialized;
    public event Action<string>? RewardedVideoClicked;
    public event Action<string>? RewardedVideoClosed;
    public event Action<string>? RewardedVideoExpired;
    public event Action<string, string>? RewardedVideoLoadFailed;
    public event Action<string, string>? RewardedVideoFailedToPlay;

    // Its ads lead nowhere.
    public event Action<string>? RewardedVideoLeavingApplication
    {
        add { }
        remove { }
    }

    public event Action<string>? RewardedVideoLoaded;
    public event Action<string, string, float>? RewardedVideoReceivedReward;
    public event Action<string>? RewardedVideoShown;
    public event Action<AdConsentStatus, AdConsentStatus, bool>? ConsentStatusChanged;
    public event Action? ConsentDialogLoaded;

    // The sheet is part of the game, and is always there.
    public event Action<string>? ConsentDialogFailed
    {
        add { }
        remove { }
    }

    public event Action? ConsentDialogShown;
    public event Action<string, AdImpression>? ImpressionTracked;
    public event Action<string>? InterstitialLoaded;
    public event Action<string, string>? InterstitialFailed;
    public event Action<string>? InterstitialDismissed;
    public event Action<string>? InterstitialExpired;
    public event Action<string>? InterstitialShown;
    public event Action<string>? InterstitialClicked;

    public string Name => "Spyglass";

    public bool IsInitialized { get; private set; }

    public bool ShouldShowConsentDialog => CurrentConsentStatus == AdConsentStatus.Unknown;

    public bool? IsGdprApplicable => true;

    public AdConsentStatus CurrentConsentStatus
    {
        get => (AdConsentStatus)Prefs.GetInt(ConsentKey);
        private set => Prefs.SetInt(ConsentKey, (int)value);
    }

    public bool IsConsentDialogReady { get; private set; }

    public void Initialize(MediationConfig config)
    {
        DesktopPhone.Later(() =>
        {
            IsInitialized = true;
            Initialized?.Invoke(config.AdUnitId);
        });
    }

    public void LoadRewardedVideoPlugins(IReadOnlyList<string> units)
    {
    }

    public void LoadInterstitialPlugins(IReadOnlyList<string> units)
    {
    }

    public void EnableLocationSupport()
    {
    }

    public void RequestRewardedVideo(RewardedVideoRequest request)
    {
        string unit = request.Unit;
        CoroutineProxy.StartWithoutStop(Load(
            unit,
            AdPaths.Film,
            loaded: () => RewardedVideoLoaded?.Invoke(unit),
            failed: error => RewardedVideoLoadFailed?.Invoke(unit, error),
            expired: () => RewardedVideoExpired?.Invoke(unit)));
    }

    public bool HasRewardedVideo(string unit) => _loaded.ContainsKey(unit);

    public void ShowRewardedVideo(string unit, string? customData = null)
    {
        if (_loaded.Remove(unit, out Ad? film) && film.Behaviour != AdPaths.Hidden)
            CoroutineProxy.StartWithoutStop(PlayFilm(unit, film));
    }

    public void RequestInterstitial(string unit, string keywords = "", string userDataKeywords = "")
    {
        CoroutineProxy.StartWithoutStop(Load(
            unit,
            AdPaths.Interstitial,
            loaded: () => InterstitialLoaded?.Invoke(unit),
            failed: error => InterstitialFailed?.Invoke(unit, error),
            expired: () => InterstitialExpired?.Invoke(unit)));
    }

    public void ShowInterstitial(string unit)
    {
        if (_loaded.Remove(unit, out Ad? still)) CoroutineProxy.StartWithoutStop(ShowStill(unit, still));
    }

    public void LoadConsentDialog()
    {
        DesktopPhone.Later(() =>
        {
            IsConsentDialogReady = true;
            ConsentDialogLoaded?.Invoke();
        });
    }

    /// <summary>Whoever backs out has not answered, and is asked again before the next film.</summary>
    public void ShowConsentDialog()
    {
        ConsentDialogShown?.Invoke();
        CoroutineProxy.StartWithoutStop(PhoneSheet.Ask("Desktop/AdConsentSheet", null, answer =>
        {
            AdConsentStatus before = CurrentConsentStatus;
            if (answer is { } isAgreed)
                CurrentConsentStatus = isAgreed ? AdConsentStatus.Consented : AdConsentStatus.Denied;
            ConsentStatusChanged?.Invoke(before, CurrentConsentStatus, CurrentConsentStatus == AdConsentStatus.Consented);
        }));
    }

    private IEnumerator Load(string unit, string kind, Action loaded, Action<string> failed, Action expired)
    {
        using WebRequest request = ReportHelper.Post(GameClient.ServerAddress + AdPaths.Load, new Form { ["kind"] = kind }, TimeoutSeconds);
        yield return request;
        JsonNode? reply = request.Succeeded ? JsonUtils.ParseJson(request.Text) : null;
        var ad = new Ad(reply);
        if (ad.Behaviour == AdPaths.Silent) yield break;
        if (ad.Scene == "")
        {
            failed(reply is null ? "No connection" : reply.GetString("error"));
            yield break;
        }

        _loaded[unit] = ad;
        loaded();
        yield return Wait.Seconds(ad.KeptSeconds);
        if (_loaded.GetValueOrDefault(unit) != ad) yield break;
        _loaded.Remove(unit);
        expired();
    }

    private IEnumerator PlayFilm(string unit, Ad film)
    {
        var play = new AdPlay(film.Scene, IsFilm: true, film.Behaviour == AdPaths.Broken)
        {
            Shown = () =>
            {
                RewardedVideoShown?.Invoke(unit);
                Track(unit, film);
            },
            Clicked = () => RewardedVideoClicked?.Invoke(unit),
        };
        yield return AdPlayer.Play(play);
        if (play.Outcome == AdOutcome.Gone) yield break;
        if (play.Outcome == AdOutcome.Broken)
        {
            RewardedVideoFailedToPlay?.Invoke(unit, "Playback error");
            yield break;
        }

        if (play.Outcome == AdOutcome.Watched && film.Behaviour != AdPaths.Unpaid)
            RewardedVideoReceivedReward?.Invoke(unit, RewardText, 1);
        RewardedVideoClosed?.Invoke(unit);
    }

    private IEnumerator ShowStill(string unit, Ad still)
    {
        var play = new AdPlay(still.Scene, IsFilm: false, IsBroken: false)
        {
            Shown = () => Track(unit, still), Clicked = () => InterstitialClicked?.Invoke(unit),
        };
        yield return AdPlayer.Play(play);
        if (play.Outcome == AdOutcome.Watched) InterstitialShown?.Invoke(unit);
        InterstitialDismissed?.Invoke(unit);
    }

    private void Track(string unit, Ad ad) => ImpressionTracked?.Invoke(unit, new AdImpression(ad.Group, ad.Revenue, ad.Currency, ad.Json));

    /// <summary>An ad, as the game's server has described it.</summary>
    private sealed class Ad(JsonNode? reply)
    {
        public string Scene { get; } = reply.GetString("scene");
        public string Behaviour { get; } = reply.GetString("behaviour");
        public string Group { get; } = reply.GetString("group");
        public double? Revenue { get; } = reply.HasKey("revenue") ? reply.GetDouble("revenue") : null;
        public string Currency { get; } = reply.GetString("currency");
        public int KeptSeconds { get; } = reply.GetInt("kept");
        public string Json { get; } = reply?.ToJsonString() ?? "";
    }
}
