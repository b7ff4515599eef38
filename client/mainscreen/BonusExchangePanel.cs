namespace Tidewarden.Client;

/// <summary>Where gift codes are redeemed.</summary>
public static class BonusExchangePanel
{
    public static IEnumerator Show() =>
        UIManager.Instance.OpenWin(WinID.BonusExchangePanel, _ => SimpleActivityMgr.Instance.CompleteAutoShowBonusPanelTask());
}
