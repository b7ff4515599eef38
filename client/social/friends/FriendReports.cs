namespace Tidewarden.Client;

/// <summary>What the data centre hears of the friends' windows.</summary>
internal static class FriendReports
{
    public static void Search(ReportOperationType operation) => Send(ReportAction.Click, operation, ReportSecondaryModuleID.friendSerach);

    public static void FriendList(ReportAction action, int iconId) =>
        Send(action, ReportOperationType.Active, ReportSecondaryModuleID.FriendList, iconId);

    public static void EnergyShare() => Send(ReportAction.Click, ReportOperationType.Active, ReportSecondaryModuleID.EnergyShare);

    public static void AboutPlayer(ReportAction action, ReportOperationType operation, UserCardScene scene, int uid) =>
        ReportHelper.ReportToDataCenter(
            new ReportOptionalData(action, operation, FriendMgr.GetRecommendAddReportModule(scene)) { PropId = $"{uid}" });

    private static void Send(ReportAction action, ReportOperationType operation, ReportSecondaryModuleID module, int iconId = 0) =>
        ReportHelper.ReportToDataCenter(
            new ReportOptionalData(action, operation, new ReportModules(ReportPrimaryModuleID.friend, module)) { IconId = iconId });
}
