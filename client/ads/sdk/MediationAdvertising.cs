using System.Globalization;
using Status = Tidewarden.Client.AdvertisingRequestReportData.Status;

namespace Tidewarden.Client;

/// <summary>
/// Drives a mediation service: it keeps films loaded, counts failures and tries again, and turns the service's events into results.
/// </summary>
public sealed class MediationAdvertising : AdvertisingSdk
{
    private const int DebugLogLevel = 20;
    private const double NoLocation = 99999;
    private const long ForgottenSeconds = 181, TolerantSeconds = 12;
    private const float ConsentSeconds = 10;

    private static readonly string[] Networks = ["AdMob", "Facebook", "Video", "Vungle", "IronSource"];

    private readonly IMediationSdk _service;
    private readonly List<string> _defaultRewardedUnitIdList = [GameSettings.Instance.RewardedAdUnit];
    private readonly List<string> _rewardedUnitIdList = [];
    private readonly List<string> _defaultInterstitialUnitIdList = [GameSettings.Instance.InterstitialAdUnit];
    private readonly Dictionary<string, long> _unitRequestTimestampDict = [];
    private readonly Dictionary<string, int> _unitRequestFailTimesDict = [];
    private readonly Dictionary<string, bool> _interstitialAdReadyDict = [];
    private bool _isRetryingRequest, _requestingAuthForPlayAd;
    private long _beginShowAdTimestamp;

    /// <summary>When the interstitial load under way began; 0 when there is none.</summary>
    private long _interstitialRequestedAt;

    public MediationAdvertising(IMediationSdk service)
    {
        _service = service;
        PrintLog(nameof(MediationAdvertising));
        InitCallback();
    }

    private static int MaxRequestFailTimes => DynamicConfig.GetInt(DynamicConfigKeys.AdvertisingRetryTimes);

    private static string DevelopUnitId => GameSettings.Instance.DevelopRewardedAdUnit;

    private static string DevInterstitialUnitId => GameSettings.Instance.DevelopInterstitialAdUnit;

    private static long Now => NewDays.LocalTimeStamp;

    public override void Init(bool hasAuth)
    {
        InitUnitIdList();
        var config = new MediationConfig(_rewardedUnitIdList[0], DebugLogLevel, Networks, AllowLegitimateInterest: false);
        _service.Initialize(config);
        PrintLog("InitializeSdk with config", "", config.ToString());
        _service.LoadRewardedVideoPlugins(_rewardedUnitIdList);
        _service.LoadInterstitialPlugins(_defaultInterstitialUnitIdList);
        _service.EnableLocationSupport();
    }

    public override void RequestAd(string sceneType)
    {
        if (_service.IsInitialized) _rewardedUnitIdList.ForEach(RequestRewardAd);
    }

    public override bool IsAdEnable(string sceneType) => _rewardedUnitIdList.Exists(_service.HasRewardedVideo);

    public override void ShowRewardedAd(string sceneType)
    {
        if (_rewardedUnitIdList.Find(_service.HasRewardedVideo) is { } unit) _service.ShowRewardedVideo(unit);
    }

    public override void RequestInterstitialAd(string sceneType)
    {
        PrintLog("RequestInterstitialAd", "", sceneType, LogLevel.Warning);
        if (!_service.IsInitialized) return;
        foreach (string unit in _defaultInterstitialUnitIdList.Where(unit => !IsInterstitialAdLoaded(unit)))
        {
            Report(InterstitialStep.StartRequest, sceneType);
            RequestInterstitialAdHandler(unit);
        }
    }

    public override bool IsInterstitialAdEnable(string sceneType)
    {
        PrintLog("IsInterstitialAdEnable", type: LogLevel.Warning);
        return _defaultInterstitialUnitIdList.Exists(IsInterstitialAdLoaded);
    }

    public override void ShowInterstitialAd(string sceneType)
    {
        PrintLog("ShowInterstitialAd", "", sceneType, LogLevel.Warning);
        Report(InterstitialStep.TiggerEvent, sceneType);
        foreach (string unit in _defaultInterstitialUnitIdList)
        {
            if (IsInterstitialAdLoaded(unit))
            {
                _service.ShowInterstitial(unit);
                Report(InterstitialStep.ShowVideo, sceneType);
                return;
            }

            RequestInterstitialAdHandler(unit);
        }
    }

    public override void OnLogout()
    {
        ClearCallback();
        _isRetryingRequest = _requestingAuthForPlayAd = false;
    }

    public override bool NeedAskAuth() => _service.ShouldShowConsentDialog;

    public override void RequestUserAuth()
    {
        if (_requestingAuthForPlayAd) return; // pressed twice: one question is enough
        _requestingAuthForPlayAd = true;
        GameStateUtils.ActiveLoadingUntil(ShowConsentDialog());
    }

    private static void Report(InterstitialStep step, string scene = "", string channel = "", string income = "0")
    {
        int group = InterstitialAdMgr.Instance.GetUserGroupId();
        ReportHelper.ReportToDataCenter(new AdvertisingInterstitialReportData(group, step, scene, channel, income));
    }

    private static void PrintLog(string actionName, string unitId = "", string extraMsg = "", LogLevel type = LogLevel.Info)
    {
        if (!Debug.enabled) return;
        string unit = unitId == "" ? "" : "unitId = " + unitId;
        string line = $"[AdCallback] [{nameof(MediationAdvertising)}] {actionName}: {unit}{extraMsg}";
        if (type == LogLevel.Warning) Debug.LogWarning(line);
        else if (type == LogLevel.Error) Debug.LogError(line);
        else Debug.Log(line);
    }

    private void InitCallback()
    {
        _service.Initialized += OnInitializeSdk;
        _service.RewardedVideoClicked += OnRewardedVideoClicked;
        _service.RewardedVideoClosed += OnRewardedVideoClosed;
        _service.RewardedVideoExpired += OnRewardedVideoExpired;
        _service.RewardedVideoLoadFailed += OnRewardedVideoLoadedFailed;
        _service.RewardedVideoFailedToPlay += OnRewardedVideoFailedToPlay;
        _service.RewardedVideoLeavingApplication += OnRewardedVideoLeavingApplication;
        _service.RewardedVideoLoaded += OnRewardedVideoLoaded;
        _service.RewardedVideoReceivedReward += OnRewardedVideoReceivedReward;
        _service.RewardedVideoShown += OnRewardedVideoShown;
        _service.ConsentStatusChanged += OnConsentStatusChangedEvent;
        _service.ConsentDialogLoaded += OnConsentDialogLoadedEvent;
        _service.ConsentDialogFailed += OnConsentDialogFailedEvent;
        _service.ConsentDialogShown += OnConsentDialogShownEvent;
        _service.ImpressionTracked += OnImpressionTrackedEvent;
        _service.InterstitialLoaded += OnInterstitialLoadedEvent;
        _service.InterstitialFailed += OnInterstitialFailedEvent;
        _service.InterstitialDismissed += OnInterstitialDismissedEvent;
        _service.InterstitialExpired += OnInterstitialExpiredEvent;
        _service.InterstitialShown += OnInterstitialShownEvent;
        _service.InterstitialClicked += OnInterstitialClickedEvent;
    }

    private void ClearCallback()
    {
        _service.Initialized -= OnInitializeSdk;
        _service.RewardedVideoClicked -= OnRewardedVideoClicked;
        _service.RewardedVideoClosed -= OnRewardedVideoClosed;
        _service.RewardedVideoExpired -= OnRewardedVideoExpired;
        _service.RewardedVideoLoadFailed -= OnRewardedVideoLoadedFailed;
        _service.RewardedVideoFailedToPlay -= OnRewardedVideoFailedToPlay;
        _service.RewardedVideoLeavingApplication -= OnRewardedVideoLeavingApplication;
        _service.RewardedVideoLoaded -= OnRewardedVideoLoaded;
        _service.RewardedVideoReceivedReward -= OnRewardedVideoReceivedReward;
        _service.RewardedVideoShown -= OnRewardedVideoShown;
        _service.ConsentStatusChanged -= OnConsentStatusChangedEvent;
        _service.ConsentDialogLoaded -= OnConsentDialogLoadedEvent;
        _service.ConsentDialogFailed -= OnConsentDialogFailedEvent;
        _service.ConsentDialogShown -= OnConsentDialogShownEvent;
        _service.ImpressionTracked -= OnImpressionTrackedEvent;
        _service.InterstitialLoaded -= OnInterstitialLoadedEvent;
        _service.InterstitialFailed -= OnInterstitialFailedEvent;
        _service.InterstitialDismissed -= OnInterstitialDismissedEvent;
        _service.InterstitialExpired -= OnInterstitialExpiredEvent;
        _service.InterstitialShown -= OnInterstitialShownEvent;
        _service.InterstitialClicked -= OnInterstitialClickedEvent;
    }

    private void InitUnitIdList()
    {
        _rewardedUnitIdList.Clear();
        if (GameSettings.Instance.IsUsingProductionHost)
        {
            _rewardedUnitIdList.AddRange(_defaultRewardedUnitIdList);
            return;
        }

        _rewardedUnitIdList.Add(DevelopUnitId);
        _defaultInterstitialUnitIdList.Clear();
        _defaultInterstitialUnitIdList.Add(DevInterstitialUnitId);
    }

    private void OnInitializeSdk(string unit)
    {
        string consent = $", ShouldShowConsentDialog = {_service.ShouldShowConsentDialog}"
            + $", IsGdprApplicable = {_service.IsGdprApplicable}, CurrentConsentStatus = {_service.CurrentConsentStatus}";
        PrintLog(nameof(OnInitializeSdk), unit, consent);
        _rewardedUnitIdList.ForEach(RequestRewardAd);
        if (NeedAskAuth()) _service.LoadConsentDialog();
    }

    private void RequestRewardAd(string unit)
    {
        if (IsRequestingUnit(unit) || IsRequestFailLimit(unit) || _service.HasRewardedVideo(unit)) return;
        PrintLog(nameof(RequestRewardAd), unit);
        _unitRequestTimestampDict[unit] = Now;
        string keywords = $"rewarded, video, {_service.Name}";
        string player = Global.userData.uid.ToString(CultureInfo.InvariantCulture);
        _service.RequestRewardedVideo(new RewardedVideoRequest(unit, keywords, "", NoLocation, NoLocation, player));
    }

    private int GetRequestCostSecond(string unit) => (int)(Now - _unitRequestTimestampDict.GetValueOrDefault(unit));

    private bool IsRequestingUnit(string unit) =>
        _unitRequestTimestampDict.ContainsKey(unit) && Now - _unitRequestTimestampDict[unit] < ForgottenSeconds;

    private void ResetRequestTimestamp(string unit) => _unitRequestTimestampDict[unit] = 0;

    private int GetRequestFailTimes(string unit) => _unitRequestFailTimesDict.GetValueOrDefault(unit);

    private bool IsRequestFailLimit(string unit) => GetRequestFailTimes(unit) >= MaxRequestFailTimes;

    private bool IsRequestFailLimitTotally() => !IsAdEnable("") && _rewardedUnitIdList.TrueForAll(IsRequestFailLimit);

    private void OnRewardedVideoLoaded(string unit)
    {
        int times = GetRequestFailTimes(unit) + 1, cost = GetRequestCostSecond(unit);
        AdvertisingMgr.Instance.CacheLastFetchChannel(unit);
        AdvertisingMgr.Instance.ReportRequestResult(Status.RequestSuccess, times, unit, cost, isTotallyFail: false, errorMsg: "");
        PrintLog(nameof(OnRewardedVideoLoaded), unit, $", times = {times}, costSecond = {cost}");
        ResetRequestTimestamp(unit);
        _unitRequestFailTimesDict[unit] = 0;
    }

    private void OnRewardedVideoLoadedFailed(string unit, string errorMsg)
    {
        int times = GetRequestFailTimes(unit) + 1, cost = GetRequestCostSecond(unit);
        _unitRequestFailTimesDict[unit] = times;
        AdvertisingMgr.Instance.ReportRequestResult(Status.RequestFail, times, unit, cost, IsRequestFailLimitTotally(), errorMsg);
        PrintLog(nameof(OnRewardedVideoLoadedFailed), unit, $", errorMsg = {errorMsg}, failTimes = {times}, costSecond = {cost}", LogLevel.Warning);
        ResetRequestTimestamp(unit);
        LoadedAdFailMsg = errorMsg;
        CoroutineProxy.Start(RetryRequestRewardAd(unit));
    }

    private IEnumerator RetryRequestRewardAd(string unit)
    {
        if (_isRetryingRequest || IsRequestFailLimit(unit)) yield break;
        _isRetryingRequest = true;
        yield return Wait.Seconds(RetrySecondsAfter(GetRequestFailTimes(unit)));
        if (!_service.HasRewardedVideo(unit)) RequestRewardAd(unit);
        _isRetryingRequest = false;
    }

    private static int RetrySecondsAfter(int failures) => DynamicConfig.GetInt(DynamicConfigKeys.AutoCheckAdEnable) * Math.Min(3, failures);

    private void OnRewardedVideoExpired(string unit)
    {
        PrintLog(nameof(OnRewardedVideoExpired), unit, $", isAdEnable = {_service.HasRewardedVideo(unit)}");
        RequestRewardAd(unit);
    }

    private void OnRewardedVideoShown(string unit)
    {
        PrintLog(nameof(OnRewardedVideoShown), unit);
        ResetRequestTimestamp(unit);
        AdvertisingMgr.Instance.OnRewardedAdShow(unit);
        _beginShowAdTimestamp = Now;
        RequestRewardAd(unit); // already now, or all offers would go and come again when this one ends
    }

    private void OnRewardedVideoReceivedReward(string unit, string json, float amount)
    {
        PrintLog(nameof(OnRewardedVideoReceivedReward), unit, $", json = {json}, float = {amount.ToString(CultureInfo.InvariantCulture)}");
        AdvertisingMgr.Instance.OnPlayRewardedAdResult(
            canGetReward: true, isCancel: false, isCompleteActually: true, unit, errorMsg: "", showFailTips: true);
    }

    private void OnRewardedVideoClosed(string unit)
    {
        PrintLog(nameof(OnRewardedVideoClosed), unit);
        ResetRequestTimestamp(unit);
        bool canGetReward = AdvertisingMgr.EnableRewardCallbackFaultTolerant && Now - _beginShowAdTimestamp > TolerantSeconds;
        AdvertisingMgr.Instance.OnRewardedAdFinish(unit, canGetReward);
        RequestRewardAd(unit);
    }

    private void OnRewardedVideoFailedToPlay(string unit, string errorMsg)
    {
        PrintLog(nameof(OnRewardedVideoFailedToPlay), unit, ", errorMsg = " + errorMsg, LogLevel.Warning);
        ResetRequestTimestamp(unit);
        AdvertisingMgr.Instance.ShowNoAdTips(AdvertisingReportStep.VideoDamaged, errorMsg, unit);
    }

    private void OnRewardedVideoClicked(string unit) => PrintLog(nameof(OnRewardedVideoClicked), unit);

    private void OnRewardedVideoLeavingApplication(string unit) => PrintLog(nameof(OnRewardedVideoLeavingApplication), unit);

    /// <summary>A dialog that does not come in time gives way to the notice that there is no film.</summary>
    private IEnumerator ShowConsentDialog()
    {
        if (!_service.IsConsentDialogReady) _service.LoadConsentDialog();
        double until = Time.ExactNow + ConsentSeconds;
        while (!_service.IsConsentDialogReady && !Time.Reached(until)) yield return null;
        if (_service.IsConsentDialogReady)
        {
            _service.ShowConsentDialog();
            yield break;
        }

        _requestingAuthForPlayAd = false;
        AdvertisingMgr.Instance.ShowNoAdTips(AdvertisingReportStep.FetchFailOnPlay, "", "");
    }

    private void OnConsentStatusChangedEvent(AdConsentStatus oldStatus, AdConsentStatus newStatus, bool canCollect)
    {
        PrintLog(nameof(OnConsentStatusChangedEvent), "",
            $"oldStatus = {oldStatus}, newStatus = {newStatus}, canCollectPersonalInfo = {canCollect}");
        if (!_requestingAuthForPlayAd) return;
        _requestingAuthForPlayAd = false;
        if (newStatus == AdConsentStatus.Unknown) AdvertisingMgr.Instance.EndWithoutFilm(); // the player has backed out
        else AdvertisingMgr.Instance.PlayRewardedAdWithAskAuth(newStatus == AdConsentStatus.Consented);
    }

    private void OnConsentDialogFailedEvent(string error)
    {
        PrintLog(nameof(OnConsentDialogFailedEvent), "", "error = " + error, LogLevel.Warning);
        CoroutineProxy.Start(RetryLoadConsentDialog());
    }

    private IEnumerator RetryLoadConsentDialog()
    {
        yield return Wait.Seconds(ConsentSeconds);
        if (!_service.IsConsentDialogReady) _service.LoadConsentDialog();
    }

    private void OnConsentDialogLoadedEvent() => PrintLog(nameof(OnConsentDialogLoadedEvent));

    private void OnConsentDialogShownEvent() => PrintLog(nameof(OnConsentDialogShownEvent));

    private bool IsInterstitialAdLoaded(string unit) => _interstitialAdReadyDict.GetValueOrDefault(unit);

    private void RequestInterstitialAdHandler(string unit)
    {
        PrintLog("RequestInterstitialAd", unit, type: LogLevel.Warning);
        if (Now - _interstitialRequestedAt < ForgottenSeconds) return;
        _interstitialRequestedAt = _unitRequestTimestampDict[unit] = Now;
        _service.RequestInterstitial(unit);
    }

    private void OnInterstitialLoadedEvent(string unit)
    {
        PrintLog(nameof(OnInterstitialLoadedEvent), unit);
        _interstitialRequestedAt = 0;
        _interstitialAdReadyDict[unit] = true;
        _unitRequestFailTimesDict[unit] = 0;
        Report(InterstitialStep.RequestSuccess);
    }

    private void OnInterstitialFailedEvent(string unit, string errorCode)
    {
        PrintLog(nameof(OnInterstitialFailedEvent), unit, errorCode);
        _interstitialRequestedAt = 0;
        int times = GetRequestFailTimes(unit) + 1;
        _unitRequestFailTimesDict[unit] = times;
        AdvertisingMgr.Instance.ReportRequestResult(
            Status.RequestFail, times, unit, GetRequestCostSecond(unit), IsRequestFailLimitTotally(), errorCode);
        CoroutineProxy.Start(RetryRequestInterstitialAd(unit));
    }

    private IEnumerator RetryRequestInterstitialAd(string unit)
    {
        if (_interstitialRequestedAt > 0 || IsRequestFailLimit(unit) || IsInterstitialAdLoaded(unit)) yield break;
        yield return Wait.Seconds(RetrySecondsAfter(GetRequestFailTimes(unit)));
        RequestInterstitialAdHandler(unit);
    }

    private void OnInterstitialDismissedEvent(string unit)
    {
        PrintLog(nameof(OnInterstitialDismissedEvent), unit);
        _interstitialAdReadyDict[unit] = false;
    }

    private void OnInterstitialExpiredEvent(string unit)
    {
        PrintLog(nameof(OnInterstitialExpiredEvent), unit);
        _interstitialAdReadyDict[unit] = false;
        RequestInterstitialAd(unit);
    }

    private void OnInterstitialShownEvent(string unit)
    {
        PrintLog(nameof(OnInterstitialShownEvent), unit);
        Report(InterstitialStep.CloseVideo);
        _interstitialAdReadyDict[unit] = false;
        RequestInterstitialAd(unit);
        CoroutineProxy.Start(InterstitialAdMgr.Instance.ReportInterstitalPlayTimes());
        GameManager.Instance.ReportEvent(GameAdEventName.InterstitialAdFinish, null);
        GameManager.Instance.ReportEvent(GameAdEventName.InterstitialAdFinish_UserCount, null);
        TrackerReportMgr.Instance.ReportInterstitialAdFinish();
    }

    private void OnInterstitialClickedEvent(string unit) => PrintLog(nameof(OnInterstitialClickedEvent), unit);

    private void OnImpressionTrackedEvent(string unit, AdImpression impression)
    {
        PrintLog(nameof(OnImpressionTrackedEvent), unit, impression.Json);
        if (impression.Json == "") return;
        double revenue = impression.PublisherRevenue ?? 0;
        SetAdRevenueData(impression.AdGroupName, (float)revenue, impression.Currency);
        GameManager.Instance.AdTracker.TrackAdRevenue(_service.Name, impression.Json);
        ReportInterstitalILDR(unit, impression.AdGroupName, ((decimal)revenue).ToString(CultureInfo.InvariantCulture));
    }

    private void ReportInterstitalILDR(string unit, string adGroupName, string income)
    {
        if (!_defaultInterstitialUnitIdList.Contains(unit)) return;
        Report(InterstitialStep.ShowComplete, channel: adGroupName, income: income);
        PrintLog(nameof(ReportInterstitalILDR), "", $"adGroupName: {adGroupName} income: {income}");
    }
}
