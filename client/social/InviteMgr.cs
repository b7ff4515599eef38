namespace Tidewarden.Client;

/// <summary>Invitations and their rewards.</summary>
public sealed class InviteMgr : ComponentSingleton<InviteMgr>
{
    public void OpenInvitePanel(ShareType shareType) => CoroutineProxy.Start(UIManager.Instance.OpenWin(WinID.UIInviteFriend, null, shareType));
}
