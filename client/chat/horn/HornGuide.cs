using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Sends up to ten tips a day through the horn bar, at the hours and to the islands that the login reply names.</summary>
public sealed class HornGuide : Component
{
    private const string StoredKey = "hornGuide";
    private const string DateFormat = "yyyyMMdd";
    private const int TipCount = 10;
    private const int FirstTipAfterSeconds = 10;
    private const int CheckEveryFrames = 10;

    private readonly Listeners _listeners = new();
    private int _startTime, _endTime, _interval, _minPlanetLimit, _maxplanetLimit, _index;
    private long _recordTime;

    private bool isTimeToshow
    {
        get
        {
            int minute = (int)Clock.LocalNow.TimeOfDay.TotalMinutes;
            return minute > _startTime && minute < _endTime;
        }
    }

    private bool isIslandLimit => Global.islandData.islandId >= _minPlanetLimit && Global.islandData.islandId <= _maxplanetLimit;

    public static void PlayHornGuide(JsonNode? broad)
    {
        if (broad is not null) new Node(nameof(HornGuide)) { KeptAcrossScenes = true }.Add<HornGuide>().Parse(broad);
    }

    protected override void Awake()
    {
        Reset();
        _listeners.On(EventNames.NewDays, Reset);
        _listeners.On(EventNames.Logout, () => Node.Destroy());
    }

    protected override void Update()
    {
        if (Time.Frame % CheckEveryFrames != 0) return;
        long timeSpan = NewDays.LocalTimeStamp - _recordTime;
        if ((_interval == 0 ? timeSpan : timeSpan % _interval) == FirstTipAfterSeconds && isTimeToshow && isIslandLimit)
            Play();
    }

    protected override void OnDestroy() => _listeners.Clear();

    [OnLogin(LoginStep.HornTips)]
    private static void StartForLogin(JsonNode? reply) => PlayHornGuide(reply.GetJson("broad"));

    private void Parse(JsonNode broad)
    {
        _interval = broad.GetInt("time");
        _startTime = broad.GetJson("startend").GetInt("startime");
        _endTime = broad.GetJson("startend").GetInt("endtime");
        if (broad.GetArray("planet") is [var lowest, var highest, ..])
        {
            _minPlanetLimit = JsonUtils.ToInt(lowest);
            _maxplanetLimit = JsonUtils.ToInt(highest);
        }
    }

    private void Reset()
    {
        _index = 0;
        _recordTime = NewDays.LocalTimeStamp;
    }

    private void Play()
    {
        if (_index >= TipCount) return;
        if (_index == 0) ParseStartIndexToday();
        Horn.Show(Language.GetText("Horn.Guide" + _index));
        UserPrefs.SetString(StoredKey, $"{Utils.GetDate(DateFormat)}/{_index}");
        _index++;

        // Takes the rest of this second out of the count, or the next check would show another tip.
        _recordTime--;
    }

    private void ParseStartIndexToday()
    {
        if (UserPrefs.GetString(StoredKey).Split('/') is not [var date, var number]) return;
        bool isOfToday = string.CompareOrdinal(date, Utils.GetDate(DateFormat)) >= 0;
        if (isOfToday && int.TryParse(number, CultureInfo.InvariantCulture, out int stored)) _index = Math.Clamp(stored, 0, TipCount - 1);
    }
}
