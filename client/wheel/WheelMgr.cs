namespace Tidewarden.Client;

/// <summary>Says whether an event has taken over the help sector, which then pays that event's points.</summary>
public sealed class WheelMgr : ComponentSingleton<WheelMgr>
{
    public static bool IsWheelEventCoverWheelHelpType => WheelEventMgr.Instance?.IsScoreConfigOnline(WheelEventScoreID.WheelHelp) == true;

    public static bool IsIslandChampionshipCoverWheelHelpType => IslandChampionshipMgr.Instance?.IsSocialTypeActive(WheelItemType.Help) == true;

    /// <summary>What a list calls a sector. That of help bears the name of the event whose icon it shows.</summary>
    /// <param name="usualKey">The list's own text key for it.</param>
    public static string GetSectorName(string type, string usualKey) => Language.GetText(
        type != WheelItemType.Help ? usualKey
        : IsWheelEventCoverWheelHelpType ? "ActivityName.Name.wheelEvent"
        : IsIslandChampionshipCoverWheelHelpType ? "ActivityName.Name.starComp"
        : usualKey);
}
