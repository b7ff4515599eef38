using System.Globalization;

namespace Tidewarden.Client;

public static class DaySignKey
{
    public const string SendDungeonHelpToUnion = "SendDungeonHelpToUnion";
    public const string CanOpenCreateGroupPanel = "CanOpenCreateGroupPanel";
    public const string PassOpenPanel = "PassOpenPanel";
    public const string RazurLotteryPanel = "RazurLotteryPanel";
}

/// <summary>"Done today" marks. They go by the device's date, not the server's.</summary>
public sealed class DaySignUtils : PlainSingleton<DaySignUtils>
{
    internal static string Today => Clock.LocalNow.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    public bool IsFreshDay(string key) => UserPrefs.GetString(key) != Today;

    public void SetFinishDay(string key) => UserPrefs.SetString(key, Today);
}
