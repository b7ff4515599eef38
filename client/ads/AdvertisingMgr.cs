using Status = Tidewarden.Client.AdvertisingRequestReportData.Status;

namespace Tidewarden.Client;

/// <summary>
/// Plays the films of offers. Every play ends with exactly one result: from the service's events, or from the watchdog that runs while one of
/// them is awaited.
/// </summary>
public sealed class AdvertisingMgr : ComponentSingleton<AdvertisingMgr>
{
    private const int MaxAskAuthTimes = 2, AgreeAuthValue = -1;
    private const float ShowSeconds = 3, GraceSeconds = 3;
    private const int CompleteSeconds = 60, LeastInterstitialGap = 60;

    /// <summary>-1 when the player has agreed to personal ads, else how often they declined.</summary>
    private int _authStatus;
    private bool _needGetAuth;
    private AdvertisingSdk _sdk = null!;
    private bool _hasInit;
    private AdvertisingConfirmParam? _playParam;
    private string _lastFectChannel = "", _currentChannel = "";
    private Routine? _adCallbackExceptionCoroutine;
    private bool _isPlayingAd;

    /// <summary>Whether a film is paid even if the service never says that it was watched.</summary>
    public static bool EnableRewardCallbackFaultTolerant => DynamicConfig.GetBool(DynamicConfigKeys.AdvertisingRewardCallbackFaultTolerantSwitch);

    public override void ClearDataAndStatus()
    {
        _hasInit = false;
        _authStatus = 0;
    }

    public void ParseLoginInfo(JsonNode? json) => _needGetAuth = json.GetInt("adAuth") == 1;

    public void SetAuthStatus(int status) => _authStatus = status;

    public bool IsAuthEnough() => !_needGetAuth || _authStatus == AgreeAuthValue;

    public bool NeedAskAuth() => _needGetAuth && _authStatus is not AgreeAuthValue and < MaxAskAuthTimes;

    public void ReportAskAuth(bool isAgree)
    {
        HTTP.Submit(URLs.SceneSubsidyReportAdAuth, new Form { ["agree"] = isAgree ? 1 : 0 }, callback: null);
        _authStatus = isAgree ? AgreeAuthValue : _authStatus + 1;
    }

    public void InitSdk()
    {
        if (_hasInit) return;
        _hasInit = true;
        _sdk.Init(IsAuthEnough());
        Run(CheckAdEnable());
    }

    /// <summary>A film is loaded.</summary>
    public bool IsAdvertisingEnable(string sceneType) => _sdk.IsAdEnable(sceneType);

    /// <summary>Makes an offer: in a window of its own, or with the film at once.</summary>
    public void Show(SceneSubsidyData data, Action<bool, bool>? callback)
    {
        var param = new AdvertisingConfirmParam(data, callback);
        if (SceneSubsidyMgr.Instance.IsStorageType(data.Type) || PlaysAtOnce(data.Type))
        {
            param.Report(AdvertisingReportStep.ClickWatch);
            PlayRewardedAdvertising(param);
            return;
        }

        RequestAgainWhenAdExpire(data.Type);
        WinID window = data.Type == SceneSubsidyType.Lottery ? WinID.UIAdvertisingLottery : WinID.UIConfirmAdvertising;
        UIManager.Open(window, param);
    }

    /// <summary>Plays the film of an offer that the player has taken, after the question for consent if one is due.</summary>
    public void PlayRewardedAdvertising(AdvertisingConfirmParam param)
    {
        _playParam = param;
        if (!_sdk.IsAdEnable(param.data.Type))
        {
            ShowNoAdTips(AdvertisingReportStep.FetchFailOnPlay, _sdk.LoadedAdFailMsg, "");
        }
        else if (_sdk.NeedAskAuth())
        {
            _sdk.RequestUserAuth();
        }
        else
        {
            PlayRewardedAd();
        }
    }

    public void PlayRewardedAdWithAskAuth(bool isAgree)
    {
        ReportAskAuth(isAgree);
        PlayRewardedAd();
    }

    public void OnRewardedAdShow(string channel)
    {
        _currentChannel = channel;
        Watch(CheckRewardCallbackException_Compelete());
        if (_playParam is not null) Report(AdvertisingReportStep.BeginPlay, channel, "");
    }

    /// <summary>Ends the play.</summary>
    /// <param name="isCompleteActually">The service itself says that the film was watched.</param>
    public void OnPlayRewardedAdResult(
        bool canGetReward, bool isCancel, bool isCompleteActually, string channel, string errorMsg, bool showFailTips)
    {
        _isPlayingAd = false;
        Watch(null);
        _currentChannel = "";
        if (!canGetReward && !isCancel && showFailTips)
        {
            string text = Language.GetText("Advertising.Tips.PlayFailed");
            TopTip.Show(errorMsg == "" ? text : $"{text}({errorMsg})");
        }

        if (_playParam is not { } param) return;
        AdvertisingReportStep step = isCancel ? AdvertisingReportStep.WatchIncomplete
            : isCompleteActually ? AdvertisingReportStep.WatchComplete
            : AdvertisingReportStep.FakeComplete;
        Report(step, channel, errorMsg, _sdk.RevenueData);
        _playParam = null; // the callback may begin the next offer
        param.Callback(isCancel, canGetReward);
        if (canGetReward) CoroutineProxy.Start(SceneSubsidyMgr.Instance.GetReward(param.data, isShowLoading: true));
        _sdk.RevenueData.Reset();
        if (!isCompleteActually) return;
        GameManager.Instance.ReportEvent(GameAdEventName.RewardedAdFinish, null);
        GameManager.Instance.ReportEvent(GameAdEventName.RewardedAdFinish_UserCount, null);
        TrackerReportMgr.Instance.ReportRewardedAdFinish();
    }

    /// <summary>The film has been closed. Only one without a result so far gets its result from this.</summary>
    public void OnRewardedAdFinish(string channel, bool canGetReward)
    {
        if (_isPlayingAd)
            OnPlayRewardedAdResult(canGetReward, isCancel: false, isCompleteActually: false, channel, errorMsg: "", showFailTips: true);
        EventCenter.Invoke(EventNames.RefreshSceneSubsidyStatus);
    }

    /// <summary>Tells the player that there is no film. The offer fails once they have read it.</summary>
    public void ShowNoAdTips(AdvertisingReportStep reportStep, string? errorMsg, string channel)
    {
        _isPlayingAd = false;
        Watch(null);
        if (reportStep == AdvertisingReportStep.VideoDamaged && channel == "") channel = _lastFectChannel;
        string text = reportStep switch
        {
            AdvertisingReportStep.VideoDamaged => Language.GetText("Advertising.ConfirmTips.VideoDamaged"),
            AdvertisingReportStep.FetchFailOnPlay => Language.GetText("Advertising.ConfirmTips.NoAdEnable"),
            _ => "",
        };
        if (!string.IsNullOrEmpty(errorMsg)) text += $"\n(ErrorMsg:{errorMsg})";
        if (_playParam is { } param)
        {
            Report(reportStep, channel, errorMsg ?? "");
            _sdk.RequestAd(param.data.Type);
        }

        CoroutineProxy.Start(UIConfirmOption.Show(text, hideCancelBtn: true, _ => EndWithoutFilm()));
    }

    /// <param name="currentTimes">Which attempt this was since the unit's last success, from 1.</param>
    /// <param name="isTotallyFail">No unit will be asked again, and no film is ready.</param>
    public void ReportRequestResult(Status status, int currentTimes, string unitId, int costSecond, bool isTotallyFail, string errorMsg)
    {
        ReportHelper.ReportToDataCenter(new AdvertisingRequestReportData((int)status, currentTimes, unitId, costSecond, errorMsg));
        if (isTotallyFail)
            ReportHelper.ReportToDataCenter(new AdvertisingRequestReportData((int)Status.RequestFailTotally, 0, "", 0, ""));
        EventCenter.Invoke(EventNames.RefreshSceneSubsidyStatus);
    }

    public void CacheLastFetchChannel(string channel) => _lastFectChannel = channel;

    /// <summary>Loads an interstitial, and goes on until one is ready.</summary>
    public void GetInterstitialAd() => Run(CheckInterstitialAdEnable());

    public void ShowInterstitialAd(string sceneType) => _sdk.ShowInterstitialAd(sceneType);

    public void ShowTestUI()
    {
        Debug.Log("[AdvertisingMgr] ShowTestUI : " + (_sdk is null));
        _sdk?.ShowTestUI();
    }

    /// <summary>The offer stays open.</summary>
    internal void EndWithoutFilm() => OnPlayRewardedAdResult(
        canGetReward: false, isCancel: false, isCompleteActually: false, channel: "", errorMsg: "", showFailTips: false);

    /// <summary>Takes another service than the desktop's.</summary>
    internal void Use(AdvertisingSdk sdk)
    {
        _sdk.OnLogout();
        _sdk = sdk;
        _sdk.Init(IsAuthEnough());
    }

    protected override void OnAwake() => _sdk = AdvertisingSdk.CreateSdk();

    protected override void OnDestroy() => _sdk.OnLogout();

    [OnLogin(LoginStep.Advertising)]
    private static void ReadLogin(JsonNode? reply) => Instance.ParseLoginInfo(reply);

    private static bool PlaysAtOnce(string type) => type is SceneSubsidyType.FreeRazurLottery or SceneSubsidyType.GuessRevive
        or SceneSubsidyType.EarningOnline or SceneSubsidyType.FreeScratchCard or SceneSubsidyType.ShopADGiftBox1 or SceneSubsidyType.ShopADGiftBox2;

    private void PlayRewardedAd()
    {
        if (_playParam is not { } param) return;
        GameStateUtils.ActiveLoadingUntil(LoadingAtPlayAd());
        Watch(CheckRewardCallbackException_Show());
        _sdk.ShowRewardedAd(param.data.Type);
    }

    private void Watch(IEnumerator? next)
    {
        Routine? before = _adCallbackExceptionCoroutine;
        _adCallbackExceptionCoroutine = next is null ? null : Run(next);
        before?.Stop(); // last, as it may be the caller
    }

    private void Report(AdvertisingReportStep step, string channel, string errorMsg, ADRevenueData? revenue = null)
    {
        int scene = (int)(_playParam?.data.GetShareType() ?? 0);
        ReportHelper.ReportToDataCenter(new AdvertisingReportData(scene, (int)step, channel, errorMsg, revenue));
    }

    private void RequestAgainWhenAdExpire(string sceneType)
    {
        if (!_sdk.IsAdEnable(sceneType) || _sdk.IsAdExpire(sceneType)) _sdk.RequestAd(sceneType);
    }

    private IEnumerator LoadingAtPlayAd()
    {
        _isPlayingAd = true;
        while (_isPlayingAd) yield return null;
    }

    private IEnumerator CheckRewardCallbackException_Show()
    {
        yield return Wait.Seconds(ShowSeconds);
        Debug.LogWarning("[AdCallback] Ad show callback timeout");
        ShowNoAdTips(AdvertisingReportStep.VideoDamaged, "", "");
    }

    private IEnumerator CheckRewardCallbackException_Compelete()
    {
        long deadline = NewDays.LocalTimeStamp + CompleteSeconds;
        while (NewDays.LocalTimeStamp < deadline) yield return Wait.Seconds(1);

        // After some time in the background the deadline may have passed already. The film's own events then get a moment to arrive.
        yield return Wait.Seconds(GraceSeconds);
        Debug.LogWarning("[AdCallback] Ad compelete callback timeout, channel = " + _currentChannel);
        OnPlayRewardedAdResult(
            EnableRewardCallbackFaultTolerant, isCancel: false, isCompleteActually: false, _currentChannel, errorMsg: "", showFailTips: true);
    }

    private IEnumerator CheckAdEnable()
    {
        int gap = DynamicConfig.GetInt(DynamicConfigKeys.AutoCheckAdEnable);
        while (gap >= 1)
        {
            yield return Wait.Seconds(gap);
            if (_sdk.IsAdEnable("")) continue;
            _sdk.RequestAd("");
            ReportHelper.ReportToDataCenter(new AdvertisingReportData(0, (int)AdvertisingReportStep.AutoReloadAd, "", ""));
            yield return Wait.Seconds(gap);
        }
    }

    private IEnumerator CheckInterstitialAdEnable()
    {
        int gap = Math.Max(DynamicConfig.GetInt(DynamicConfigKeys.AutoCheckAdEnable), LeastInterstitialGap);
        while (true)
        {
            yield return Wait.Seconds(gap);
            if (_sdk.IsInterstitialAdEnable("")) yield break;
            _sdk.RequestInterstitialAd("");
        }
    }
}
