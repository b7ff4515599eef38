using System.Reflection;

namespace Tidewarden.Client;

/// <summary>What goes with an activity's id: its record, its entrance, its banner and its guide.</summary>
public static class ActivityDataFactory
{
    public const string EntrancePrefabPath = "Common/MainEntrance/";

    private static readonly Dictionary<string, Type> Records =
        TypeScan.Marked<ActivityRecordAttribute>().ToDictionary(found => found.Mark.Id, found => found.Type);

    private static readonly Dictionary<string, string> EntranceTemplates = new()
    {
        [ActivityName.Unlock] = "Unlock", [ActivityName.UnionChampionShip] = "UnionChampionship", [ActivityName.Pet] = "Pet",
        [ActivityName.SmashEggs] = "SmashEggs", [ActivityName.ActivityEntrance] = "Activity", [ActivityName.MissionEntrance] = "Mission",
        [ActivityName.Pass] = "Pass", [ActivityName.GrowBox] = "GrowBox", [ActivityName.IslandChampion] = "IslandChampionship",
        [ActivityName.WheelEvent] = "WheelEvent", [ActivityName.EarningOnline] = "earningOnline",
        [ActivityName.VipSubscription] = "VipSubscription", [ActivityName.DodivUvozi] = "RazurLottery",
        [ActivityName.BindAccount] = "BindAccount", [ActivityName.AchievePackage] = "AchieveGiftBag",
    };

    private static readonly Dictionary<string, GuideTargetID> GuideTargets = new()
    {
        [ActivityName.ActivityEntrance] = GuideTargetID.ActionActivityEntrance, [ActivityName.MissionEntrance] = GuideTargetID.TaskButton,
        [ActivityName.Pic] = GuideTargetID.ActivityPuzzleBtn, [ActivityName.Unlock] = GuideTargetID.ActivityUnlockBtn,
        [ActivityName.WishTree] = GuideTargetID.WishTreeEntrance, [ActivityName.Pet] = GuideTargetID.PetButton,
        [ActivityName.VadedIvor] = GuideTargetID.VadedIvorBtn,
    };

    /// <summary>An element that its feature cannot read is still listed, as a plain record.</summary>
    public static ActivityData CreateActivityData(JsonNode? element)
    {
        try
        {
            return CreateActivityData(element.GetString("id"), element);
        }
        catch (Exception exception)
        {
            Debug.LogErrorFormat("CreateActivityData exception = {0}, for activity data json = {1}", exception, element?.ToJsonString());
            return new ActivityData(element);
        }
    }

    public static ActivityData CreateActivityData(string id, JsonNode? element) => Records.TryGetValue(id, out Type? record)
        ? (ActivityData)record.GetConstructors().Single().Invoke(BindingFlags.DoNotWrapExceptions, null, [element], null)
        : new ActivityData(element);

    /// <summary>Empty for an activity that takes its bar's standard entrance.</summary>
    public static string GetSpecialEntrancePrefabPath(ActivityData data) =>
        EntranceTemplates.TryGetValue(data.Id, out string? name) ? $"{EntrancePrefabPath}MainEntranceItem_{name}" : "";

    /// <summary>The address of its picture in the activity panel.</summary>
    public static string GetBannerUrl(string id) => LocalisedPictures.UrlOf("ActivityImg." + id);

    public static void SetupGuideTarget(ActivityData data, Node trans)
    {
        if (GuideTargets.TryGetValue(data.Id, out GuideTargetID target))
            GuideMgr.Instance.SetTarget(target, trans, trans.Rect is null ? GuideTargetType.Scene : GuideTargetType.UI);
    }

    /// <summary>The guide that opens the padlock of an activity's banner.</summary>
    public static GuideID GetGuideIdByActivityID(string id) => id switch
    {
        ActivityName.Dungeon => GuideID.Dungeon,
        ActivityName.VadedIvor => GuideID.VadedIvor,
        _ => GuideID.None,
    };

    public static void Report(ActivityPosition position, ActivityData data, ReportAction action, ReportOperationType operationType)
    {
        if (data.ClickModuleID != ReportEntranceClickModuleID.none) ReportEntranceClick(position, data.ClickModuleID);
        if (data.ReportModuleID == ReportSecondaryModuleID.none) return;
        ReportHelper.ReportActivity(data.ReportModuleID, action, operationType);
    }

    public static void ReportEntranceClick(ActivityPosition position, ReportEntranceClickModuleID entranceClickModuleID) =>
        ReportHelper.ReportToDataCenter(new EntranceItemReportData((int)position, (int)entranceClickModuleID));
}
