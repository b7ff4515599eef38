namespace Tidewarden.Client;

/// <summary>The record of a click on an entrance.</summary>
public sealed class EntranceItemReportData(int position, int moduleId, int operation = 1) : ReportDataBase(TableName)
{
    public const string TableName = "t_click_enter";

    private const int FirstPosition = 1000;

    public override string FormatContent() => Join(
        Global.userData.uid, Global.IsGuest, GameGeneralMiniLogicMgr.Instance?.IsInSubscription == true, Global.islandData.islandId,
        Global.userData.Star.Value, FirstPosition + position, moduleId, operation);
}
