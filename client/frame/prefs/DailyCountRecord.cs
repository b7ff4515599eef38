using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Counters that start again with each server day, stored as "20260101:3_2|5_1". A key holds no ":", "|" or "_".</summary>
public sealed class DailyCountRecord
{
    private readonly Dictionary<string, int> _countDict = [];
    private UserPrefsKeys _prefsKey;
    private string _recordDate = "";

    private static string Today => Utils.GetDate("yyyyMMdd");

    public void InitRecord(UserPrefsKeys prefsKey)
    {
        _prefsKey = prefsKey;
        _recordDate = "";
        _countDict.Clear();
        if (UserPrefs.GetString(prefsKey).Split(':') is not [var date, var entries, ..] || date != Today) return;

        _recordDate = date;
        foreach (string entry in entries.Split('|'))
        {
            if (entry.Split('_') is [var key, var text, ..] && int.TryParse(text, CultureInfo.InvariantCulture, out int count))
                _countDict[key] = count;
        }
    }

    public int GetRecordCount(string key)
    {
        string today = Today;
        if (_recordDate != today)
        {
            _recordDate = today;
            _countDict.Clear();
        }
        return _countDict.GetValueOrDefault(key);
    }

    public void RefreshRecord(string key, int increment)
    {
        _countDict[key] = GetRecordCount(key) + increment;
        string entries = string.Join('|', _countDict.Select(entry => $"{entry.Key}_{entry.Value}"));
        UserPrefs.SetString(_prefsKey, $"{_recordDate}:{entries}");
    }
}
