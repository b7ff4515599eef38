using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>Which skin archive a skin key means just now.</summary>
public sealed class SkinUIConfigData
{
    private const string TimePattern = "yyyyMMdd HH:mm:ss";

    private readonly List<SkinUIConfigDataItem> _dataList = [];
    private readonly Dictionary<string, string> _actionSkinDic = [];

    public void ParseConfig(CommonSkinKeyNameConfigAry config)
    {
        _dataList.Clear();
        foreach (CommonSkinKeyNameConfig row in config.Ary)
        {
            int[]? version = row.Version == "" ? [] : NumbersOf(row.Version);
            if (version is not null && StampOf(row.StartTime) is { } start && StampOf(row.EndTime) is { } end)
                _dataList.Add(new SkinUIConfigDataItem(row.Skinkey, row.Skinname, version, start, end));
            else
                Debug.LogError($"[SkinUIConfigData] The skin {row.Skinname} has a bad time or version and is left out.");
        }
    }

    public void SetActSkinId(string activityName, string skinName) => _actionSkinDic[activityName] = skinName;

    /// <summary>An activity's own choice, else the first row that is in force and fits this client; empty for none.</summary>
    public string GetSkinName(string skinKey)
    {
        if (_actionSkinDic.TryGetValue(skinKey, out string? chosen)) return chosen;
        long now = NewDays.LocalTimeStamp;
        return _dataList.Find(Fits)?.SkinName ?? "";

        bool Fits(SkinUIConfigDataItem item) =>
            item.SkinKey == skinKey
            && item.StartTimeStamp <= now
            && now < item.EndTimeStamp
            && item.Version.AsSpan().SequenceCompareTo(NumbersOf(Global.Version)) <= 0;
    }

    /// <summary>Unix seconds of a time in a table of skins; null if it cannot be read.</summary>
    internal static long? StampOf(string time) =>
        DateTimeOffset.TryParseExact(time, TimePattern, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out DateTimeOffset moment)
            ? moment.ToUnixTimeSeconds()
            : null;

    private static int[]? NumbersOf(string version)
    {
        int[] numbers = Array.ConvertAll(version.Split('.'), part => int.TryParse(part, CultureInfo.InvariantCulture, out int number) ? number : -1);
        return numbers.Min() < 0 ? null : numbers;
    }

    private sealed record SkinUIConfigDataItem(string SkinKey, string SkinName, int[] Version, long StartTimeStamp, long EndTimeStamp);
}
