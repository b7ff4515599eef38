namespace Tidewarden.Client;

/// <summary>The invite window. Its open parameter is the <see cref="ShareType"/>; it closes when the day's rewards are all taken.</summary>
public sealed class UIInviteFriend : UIWin
{
    [Bound] private Template _buttonsPrefab = null!;
    [Bound] private Node _buttonAnchor = null!;

    private InviteButtons _buttons = null!;
    private ShareType _shareType = ShareType.InviteShare;

    protected override void OnAwake() => _buttons = _buttonsPrefab.Instantiate(_buttonAnchor).Require<InviteButtons>();

    protected override void OnOpen(object? openParams)
    {
        if (openParams is ShareType type and not ShareType.None) _shareType = type;
        _buttons.Init(OnGetRewardSuccess, _shareType);
        EventCenter.Invoke(EventNames.UpdateNoticeNum);
    }

    private void OnGetRewardSuccess()
    {
        if (IsOpened && InviteMgr.Instance.HasGetAllSendReward) Close();
    }
}
