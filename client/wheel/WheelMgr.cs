namespace Tidewarden.Client;

/// <summary>Says whether an event has taken over the help sector, which then pays that event's points.</summary>
public sealed class WheelMgr : ComponentSingleton<WheelMgr>
{
    public static bool IsWheelEventCoverWheelHelpType => WheelEventMgr.Instance?.IsScoreConfigOnline(WheelEventScoreID.WheelHelp) == true;

    public static bool IsIslandChampionshipCoverWheelHelpType => IslandChampionshipMgr.Instance?.IsSocialTypeActive(WheelItemType.Help) == true;
}
