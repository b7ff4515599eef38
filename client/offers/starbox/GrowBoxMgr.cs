namespace Tidewarden.Client;

/// <summary>The box that grows with the player's islands.</summary>
public sealed class GrowBoxMgr : ComponentSingleton<GrowBoxMgr>
{
    public IEnumerator OpenWin() => UIManager.Instance.OpenWin(WinID.UIGrowBox);
}
