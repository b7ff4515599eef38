namespace Tidewarden.Client;

/// <summary>The jumps to the cards and their exchanges.</summary>
internal static class CardJumps
{
    // Whoever is asked to collect cards is sent to where card boxes are sold.
    [Jump(JumpType.GuardCard, ClosesDialogs = true)]
    private static void ToGuardCard() => NavigationMgr.Instance.JumpToAssignedPage(NavigationPageIndex.Shop);

    [Jump(JumpType.GuardCardExchange, Activity = ActivityName.GuardCardExchange)]
    private static IEnumerator ToGuardCardExchange() => JumpInfoHelper.Open(WinID.UIGuardCardBoxExchange);

    [Jump(JumpType.GoldCardExchange, Activity = ActivityName.GoldCardExchange)]
    private static IEnumerator ToGoldCardExchange() => JumpInfoHelper.Open(WinID.UIGoldCardExchange);
}
