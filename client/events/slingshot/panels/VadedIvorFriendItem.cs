namespace Tidewarden.Client;

/// <summary>A friend to visit, or to call back to the game.</summary>
public sealed class VadedIvorFriendItem : FriendsListItem
{
    private const int NameLength = 5;

    [Bound] private Button enterBtn = null!;
    [Bound] private Text enterBtnText = null!, unionName = null!;
    [Bound] private Node giftIcon = null!, union = null!;
    [Bound] private Image unionFlag = null!;
    [Bound] private FriendSrcIcon _src = null!;

    private VadedIvorFriendItemData? _friendItemData;

    /// <summary>Only friends of the platform can be reached outside the game.</summary>
    private bool IsToBeCalled => _friendItemData is { NeedCallback: true } friend && friend.FriendData.IsType(FriendType.FBandTencent);

    public override void SetData(IFriendData? data)
    {
        base.SetData(data);
        _friendItemData = data as VadedIvorFriendItemData;
        if (_friendItemData is not { } friend) return;
        _src.SetIcon(friend.FriendData);
        giftIcon.SetActive(friend.isCanShot);
        SetUnion(union, unionName, unionFlag);
        enterBtnText.Value = Language.GetText(IsToBeCalled ? "VadedIvor.friend.callbackBtn" : "VadedIvor.friend.enterBtn");
    }

    public override PlayerInfoUI.PlayerInfoUIParam GetNickData() => new(_data!.FriendData.BaseData, NameLength);

    protected override void Awake() => enterBtn.Clicked += OnEnterFriend;

    private void OnEnterFriend()
    {
        if (_friendItemData is not { } friend) return;
        if (IsToBeCalled)
        {
            QuietMgr.Instance.SendQuiet(ShareType.BirdRecall, friend.FriendData, null, showGeneralTips: false, ShareActive.CallBack);
            return;
        }

        UIManager.Instance.CloseWin(WinID.VadedIvorFriendPanel);
        GameStateUtils.DisableInputUntil(VadedIvorContext.Instance.EnterFriend(friend.uid, isDirectlyEnter: false));
    }
}
