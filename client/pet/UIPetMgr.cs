namespace Tidewarden.Client;

/// <summary>The pets' screen.</summary>
public static class UIPetMgr
{
    public static bool Active => UIManager.Instance.IsWinOpened(WinID.UIPet);

    public static void Show() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIPet));
}
