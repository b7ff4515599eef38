namespace Tidewarden.Client;

/// <summary>Whose chimes there are to visit.</summary>
public sealed class VadedIvorFriendPanel : UIWin
{
    public static void Show() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.VadedIvorFriendPanel, null, null));
}
