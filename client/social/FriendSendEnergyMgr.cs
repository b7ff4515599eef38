namespace Tidewarden.Client;

/// <summary>Energy that friends send each other.</summary>
public sealed class FriendSendEnergyMgr : ComponentSingleton<FriendSendEnergyMgr>
{
    public bool IsSpinsBack { get; internal set; }

    /// <summary>Some friend's gift waits, whether or not the day's limit allows to claim it.</summary>
    public bool SpinCanClaimIgnoreDailyLimited { get; internal set; }

    /// <summary>Waiting gifts open the friends' window by themselves when the game starts.</summary>
    public bool AutoPopIsOpen => Setting(1) == 1;

    public int DailyPopLimit => Setting(0);

    public bool IsReachIslandLimit => Global.islandData.islandId >= Setting(2);

    /// <summary>The setting is "pops a day|switch|lowest island".</summary>
    private static int Setting(int index) =>
        int.TryParse(DynamicConfig.GetString(DynamicConfigKeys.FriendsSendEnergy).Split('|').ElementAtOrDefault(index), out int number) ? number : 0;
}
