namespace Tidewarden.Client;

/// <summary>The saving pot.</summary>
public sealed class SavingPotMgr : ComponentSingleton<SavingPotMgr>
{
    /// <summary>Coins fly from the pot to the top bar for as long as this is set.</summary>
    public bool isUIOnClaim { get; set; }

    public bool CanUpgrade { get; internal set; }

    public bool IsMoneyFull { get; internal set; }

    public void Enter() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UISavingPot));
}
