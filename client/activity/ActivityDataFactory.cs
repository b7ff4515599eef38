namespace Tidewarden.Client;

/// <summary>What all activities and their entrances share.</summary>
public static class ActivityDataFactory
{
    public static void ReportEntranceClick(ActivityPosition position, ReportEntranceClickModuleID entranceClickModuleID) =>
        ReportHelper.ReportToDataCenter(new EntranceItemReportData((int)position, (int)entranceClickModuleID));
}
