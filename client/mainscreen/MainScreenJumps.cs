namespace Tidewarden.Client;

/// <summary>The jumps to the small windows of the main screen.</summary>
internal static class MainScreenJumps
{
    [Jump(JumpType.BonusExchange)]
    private static IEnumerator ToBonusExchange() => BonusExchangePanel.Show();

    [Jump(JumpType.GroupBanner)]
    private static IEnumerator ToGroupBanner() => JumpInfoHelper.Open(WinID.UIJoinFbGroup);

    [Jump(JumpType.BindAccount)]
    private static IEnumerator ToBindAccount()
    {
        if (Global.IsGuest) yield return UIGuestAccountBinding.Show();
    }
}
