namespace Tidewarden.Client;

/// <summary>The sender's part of a chat row: head, name, place, position in the union, and the report button.</summary>
public class UIChatMsgBase : Component
{
    private const int NameLimit = 6, LocationLimit = 4;

    [Bound] private Image? _tag = null;
    [Bound] private PlayerInfoUI? _senderInfoUI = null;
    [Bound] private Node? _locationGo = null;

    /// <summary>The node to which the report button is added.</summary>
    [Bound] private Node? _userInfoTrans = null;

    private readonly Listeners _listeners = new();
    private UIChatMsgReportBtn? _reportBtn;
    private Template? _reportBtnPrefab;
    private RoomChatMsg? _chatMsg;
    private bool _isReportable;

    [Bound] public HeadClickUtils? Head { get; set; }

    public void SetUserInfo(FriendData friend) => SetUserInfo(friend.BaseData);

    /// <summary>Shows the name that the player has given them, if any.</summary>
    public void SetUserInfo(PlayerBaseData sender) =>
        _senderInfoUI?.Init(sender.RemardNick == "" ? sender : new PlayerBaseData(sender) { Name = sender.RemardNick }, NameLimit);

    public void SetUserInfo(RoomChatMsg message, Template? reportBtnPrefab)
    {
        if (message.IsOwn)
        {
            SetSelfInfo();
            return;
        }

        SetUserInfo(message.SenderBaseData);
        SetUserLocation(message);
        _reportBtnPrefab = reportBtnPrefab;
        _chatMsg = message;
    }

    public void SetSelfInfo() => SetUserInfo(Global.userData.BaseData);

    public void SetUserLocation(ChatMsg message)
    {
        if (message.IsOwn || _locationGo is null) return;
        _locationGo.SetActive(true);
        _locationGo.GetBelow<Text>()?.Value = Utils.ShortenNick(message.location, LocationLimit);
        _locationGo.SetActive(message.location != "");
    }

    public void HideTag() => _tag?.Node.SetActive(false);

    public void SetTag(Sprite? background, string text)
    {
        if (_tag is null) return;
        _tag.Node.SetActive(true);
        _tag.Sprite = background;
        _tag.Node.GetBelow<Text>()?.Value = text;
    }

    /// <summary>The button comes only once the player's own card has said that they may report.</summary>
    public void SetReportBtn(bool show)
    {
        _isReportable = show;
        if (!show) ShowOrHideReportBtn(false);
        if (!show || Global.userData.userCardData.ChatReportLimitNum <= 0 || _reportBtnPrefab is null || _userInfoTrans is null) return;
        _reportBtn ??= _reportBtnPrefab.Instantiate(_userInfoTrans).Require<UIChatMsgReportBtn>();
        _reportBtn.SetMsgData(_chatMsg!);
        ShowOrHideReportBtn(true);
    }

    public void ShowOrHideReportBtn(bool show) => _reportBtn?.Node.SetActive(show);

    protected virtual void OnAwake() { }

    protected virtual void OnItemEnable() { }

    protected virtual void OnItemDisable() { }

    protected sealed override void Awake() => OnAwake();

    protected sealed override void OnEnable()
    {
        OnItemEnable();
        _listeners.On(EventNames.UserCardDataBack, OnDataBack);
    }

    protected sealed override void OnDisable()
    {
        OnItemDisable();
        _listeners.Clear();
    }

    private void OnDataBack() => SetReportBtn(_isReportable);
}
