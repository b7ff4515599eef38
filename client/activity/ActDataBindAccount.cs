namespace Tidewarden.Client;

/// <summary>Invites a guest to connect an account.</summary>
public sealed class ActDataBindAccount() : ActivityData("bindAccount", ActivityPosition.MainTopRight)
{
    public override bool IsShowAble() =>
        Global.IsGuest && DynamicConfig.IsConfigBack
        && Global.islandData.islandId >= DynamicConfig.GetInt(DynamicConfigKeys.ShowPlatformBonusIslandId);

    protected override IEnumerator HandleEntranceClick(ActivityPosition position) => UIGuestAccountBinding.Show();

    // Nobody asks the server for its list of activities yet, so this one enters itself.
    [OnLogin(LoginStep.Activities)]
    private static IEnumerator Enter()
    {
        while (!DynamicConfig.IsConfigBack) yield return null;
        var data = new ActDataBindAccount();
        ActivityCenterMgr.Instance.InsertAct(data);
        data.RefreshStatus(true);
    }
}
