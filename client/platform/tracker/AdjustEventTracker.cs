using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Tells the attribution service of the events that it has a token for, and counts the days since the device registered.</summary>
public sealed class AdjustEventTracker
{
    private readonly string _appToken;
    private readonly Dictionary<string, string> _trackEventDict;
    private IAttributionSdk? _sdk;

    public AdjustEventTracker() => (_appToken, _trackEventDict) = AttributionTokens.OfThisBuild();

    /// <summary>Each event that is sent.</summary>
    public event Action<AttributionEvent>? Reported;

    /// <summary>A service that the host carries already is left as it is.</summary>
    public void Init(Node host)
    {
        _sdk = host.Get<IAttributionSdk>();
        if (_sdk is not null) return;
        bool isRelease = GameSettings.Instance.IsReleaseEnv;
        _sdk = host.Add<DesktopAttribution>();
        _sdk.Start(new AttributionConfig(_appToken, IsProduction: isRelease, IsVerbose: !isRelease));
    }

    /// <summary>The ids go to <see cref="GameManager.SetupAdjustParams"/>: on Android later, elsewhere at once.</summary>
    public void ExtractDeviceIDs()
    {
        if (_sdk is null) return;
        var ids = new AdjustEventReportParams(_sdk) { trackerName = _sdk.TrackerName ?? "", idfa = Utils.IsIPhone ? _sdk.Idfa : "" };
        if (!Utils.IsAndroid)
        {
            GameManager.Instance.SetupAdjustParams(ids);
            return;
        }

        _sdk.GetGoogleAdId(id =>
        {
            ids.googleAdid = id;
            GameManager.Instance.SetupAdjustParams(ids);
        });
    }

    public void ReportEvent(string name, IReadOnlyDictionary<string, string>? eventParam) => TrackEvent(name, eventParam);

    /// <summary>A name without a token is dropped.</summary>
    public void TrackEvent(string key, IReadOnlyDictionary<string, string>? eventParam = null)
    {
        if (!_trackEventDict.TryGetValue(key, out string? token)) return;
        List<KeyValuePair<string, string>> parameters = [];
        if (key is GameAdEventName.CompletedRegistration or GameAdEventName.Login)
            parameters.Add(new("userid", $"{Global.userData.uid}"));
        if (eventParam is not null) parameters.AddRange(eventParam);

        var tracked = new AttributionEvent(token, key, parameters);
        _sdk?.Track(tracked);
        Debug.Log("[AdjustEventTracker] TrackEvent ", key, " ", token);
        Reported?.Invoke(tracked);
    }

    /// <inheritdoc cref="IAttributionSdk.TrackAdRevenue"/>
    public void TrackAdRevenue(string source, string payload) => _sdk?.TrackAdRevenue(source, payload);

    public void CompleteRegistration()
    {
        TrackEvent(GameAdEventName.CompletedRegistration);
        Prefs.SetString(PrefsKeys.RegisterDate, NewDays.LocalTimeStamp.ToString(CultureInfo.InvariantCulture));
    }

    public void Login()
    {
        if (Global.IsFackbook) TrackEvent(GameAdEventName.ConnectToFB);
        if (!long.TryParse(Prefs.GetString(PrefsKeys.RegisterDate), CultureInfo.InvariantCulture, out long registeredAt)) return;

        long days = (NewDays.LocalTimeStamp - registeredAt) / NewDays.SecondPerDay;
        if (days == 0) TrackEvent(GameAdEventName.SecondStart);
        else if (days == 1) TrackEvent(GameAdEventName.D2Retention);
        else if (days == 6) TrackEvent(GameAdEventName.D7Retention);
        if (days is 1 or 2 or 6) TrackerReportMgr.Instance?.ReportRetention((int)days + 1);
    }

    /// <param name="islandid">The island that was reached.</param>
    public void AchieveLevel(int islandid)
    {
        if (!Global.IsCorvanePlatform) return;
        TrackEvent(GameAdEventName.AchievedLevel);
        TrackEvent(GameAdEventName.PassIsland + (islandid - 1));
    }
}
