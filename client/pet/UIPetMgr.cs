namespace Tidewarden.Client;

/// <summary>The pets' screen.</summary>
public static class UIPetMgr
{
    public static void Show() => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIPet));
}
