namespace Tidewarden.Client;

/// <summary>The friends' screen. Until there is one, the window for finding friends stands for it.</summary>
public static class UIMyFriends
{
    public static IEnumerator Show() => UIManager.Instance.OpenWin(WinID.UIMyNewFriends);
}
