namespace Tidewarden.Client;

/// <summary>Energy that friends send each other.</summary>
public sealed class FriendSendEnergyMgr : ComponentSingleton<FriendSendEnergyMgr>
{
    public bool IsSpinsBack { get; internal set; }

    /// <summary>Some friend's gift waits, whether or not the day's limit allows to claim it.</summary>
    public bool SpinCanClaimIgnoreDailyLimited { get; internal set; }

    /// <summary>Waiting gifts open the friends' window by themselves when the game starts.</summary>
    public bool AutoPopIsOpen => Setting(1) == 1;

    public bool MayPopAgainToday => PopsToday < Setting(0);

    public bool IsReachIslandLimit => Global.islandData.islandId >= Setting(2);

    private static string Today => Utils.GetDate("yyyyMMdd");

    private static int PopsToday =>
        UserPrefs.GetString(PrefsKeys.AutoPopFriendSendEnergy).Split('|') is [var date, var count] && date == Today ? Number(count) : 0;

    public void RecordPop() => UserPrefs.SetString(PrefsKeys.AutoPopFriendSendEnergy, $"{Today}|{PopsToday + 1}");

    /// <summary>The setting is "pops a day|switch|lowest island".</summary>
    private static int Setting(int index) =>
        Number(DynamicConfig.GetString(DynamicConfigKeys.FriendsSendEnergy).Split('|').ElementAtOrDefault(index));

    private static int Number(string? text) => int.TryParse(text, out int number) ? number : 0;
}
