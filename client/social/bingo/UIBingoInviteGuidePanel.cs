namespace Tidewarden.Client;

/// <summary>Introduces the bingo while it is new, and leads to its board.</summary>
[EndsWith(ActivityName.BingoInvite)]
public sealed class UIBingoInviteGuidePanel : UIWin
{
    [Bound] private Template _diamondModePrefab = null!;
    [Bound] private Button _inviteButton = null!;

    protected override void OnAwake()
    {
        _diamondModePrefab.Instantiate(Node);
        _inviteButton.Clicked += OnClickInviteBtn;
    }

    private void OnClickInviteBtn()
    {
        CoroutineProxy.Start(BingoInviteMgr.Instance.OpenBingoInviteMainPanel());
        Close();
    }
}
