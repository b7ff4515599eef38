namespace Tidewarden.Client;

/// <summary>One helper's gift.</summary>
public sealed class UIFriendHelpItem : Component
{
    [Bound] private PlayerInfoUI _nick = null!;
    [Bound] private HeadClickUtils _headClick = null!;
    [Bound] private Text _message = null!, _time = null!;
    [Bound] private Image _icon = null!;
    [Bound] private Button _claimButton = null!;
    [Bound] private Node _done = null!;

    /// <summary>For each type from 1.</summary>
    [Bound] private Sprite[] _icons = [];

    private FriendHelpGiftData _gift = null!;
    private int _index;

    public void Init(FriendHelpGiftData gift, int index)
    {
        _gift = gift;
        _index = index;
        _message.Value = Language.GetText($"FriendHelp.Msg.{gift.Type}");
        _icon.Sprite = _icons.ElementAtOrDefault(gift.Type - 1);
        _nick.Init(gift.BaseData);
        _headClick.InitForFriends(gift.BaseData, UserCardScene.FriendHelp, () => UIManager.Instance.CloseWin(WinID.UIFriendHelpList),
            () => UIManager.Instance.OpenWin(WinID.UIFriendHelpList), () => MyChatMgr.OpenPrivateChat(gift.Uid));
        ShowButtons();
    }

    public void SetBtnClaimed()
    {
        _gift.SetClaimed();
        ShowButtons();
    }

    protected override void Awake() => _claimButton.Clicked += () => FriendHelpMgr.Instance.Gifts.Reward(OnClaimed, _index);

    private void OnClaimed(bool succ)
    {
        if (succ && !IsDestroyed) Node.GetAbove<UIFriendHelpList>()?.SetList();
    }

    private void ShowButtons()
    {
        _claimButton.Node.SetActive(_gift.CanClaim);
        _done.SetActive(!_gift.CanClaim);
        _time.Value = _gift.CanClaim ? _gift.HelpTime : "";
    }
}
