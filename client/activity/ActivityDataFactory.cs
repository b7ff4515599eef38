namespace Tidewarden.Client;

/// <summary>What all activities and their entrances share.</summary>
public static class ActivityDataFactory
{
    private static readonly Dictionary<string, string> EntranceTemplates = new()
    {
        ["unlock"] = "Unlock", ["unionStarComp"] = "UnionChampionship", ["pet"] = "Pet", ["guess"] = "SmashEggs", ["activity"] = "Activity",
        ["mission"] = "Mission", ["passMedal"] = "Pass", ["starBox"] = "GrowBox", ["starComp"] = "IslandChampionship", ["wheelEvent"] = "WheelEvent",
        ["earningOnline"] = "earningOnline", ["subscribe"] = "VipSubscription", ["dodivUvozi"] = "RazurLottery", ["bindAccount"] = "BindAccount",
        ["achievePackage"] = "AchieveGiftBag",
    };

    private static readonly Dictionary<string, GuideTargetID> GuideTargets = new()
    {
        ["activity"] = GuideTargetID.ActionActivityEntrance, ["mission"] = GuideTargetID.TaskButton, ["pic"] = GuideTargetID.ActivityPuzzleBtn,
        ["unlock"] = GuideTargetID.ActivityUnlockBtn, ["wishTree"] = GuideTargetID.WishTreeEntrance, ["pet"] = GuideTargetID.PetButton,
    };

    /// <summary>Empty for an activity that takes its bar's standard entrance.</summary>
    public static string GetSpecialEntrancePrefabPath(ActivityData data) =>
        EntranceTemplates.TryGetValue(data.Id, out string? name) ? "Common/MainEntrance/MainEntranceItem_" + name : "";

    public static void SetupGuideTarget(ActivityData data, Rect trans)
    {
        if (GuideTargets.TryGetValue(data.Id, out GuideTargetID target)) GuideMgr.Instance.SetTarget(target, trans.Node, GuideTargetType.UI);
    }

    public static void ReportEntranceClick(ActivityPosition position, ReportEntranceClickModuleID entranceClickModuleID) =>
        ReportHelper.ReportToDataCenter(new EntranceItemReportData((int)position, (int)entranceClickModuleID));
}
