namespace Tidewarden.Client;

/// <summary>Where gift codes are redeemed.</summary>
public static class BonusExchangePanel
{
    public static IEnumerator Show(Action<object?>? onWinClose = null, object? param = null) =>
        UIManager.Instance.OpenWin(WinID.BonusExchangePanel, message =>
        {
            SimpleActivityMgr.Instance.CompleteAutoShowBonusPanelTask();
            onWinClose?.Invoke(message);
        }, param);
}
