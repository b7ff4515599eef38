namespace Tidewarden.Client;

/// <summary>Invites a guest to connect an account.</summary>
[ActivityRecord(ActivityName.BindAccount)]
public sealed class ActDataBindAccount : ActivityData
{
    public ActDataBindAccount(JsonNode? json) : base(json) =>
        (ReportModuleID, ClickModuleID) = (ReportSecondaryModuleID.BindAccount, ReportEntranceClickModuleID.BindAccount);

    public override bool IsShowAble() => Global.IsGuest && GameGeneralMiniLogicMgr.Instance.IsReachPlatformBonusIsland;
}
