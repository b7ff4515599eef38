using static Tidewarden.Client.MyChatMgr;

namespace Tidewarden.Client;

/// <summary>The list of one chat. It stays at its foot, unless the player has scrolled up: then a button counts what is new.</summary>
public abstract class UIChatComponentBase : Component
{
    private const float FollowDistance = 400;
    private const int MostCounted = 99;

    // The list comes to rest a rounding error short of its end.
    private const float AtBottom = 1;

    [Bound] protected RoomType _chatType;
    [Bound] protected Node _loading = null!;
    [Bound] protected VirtualList _vlist = null!;
    [Bound] protected Template? _reportBtnPrefab = null;
    [Bound] private Button? _newMsgBtn = null;

    private readonly Listeners _listeners = new();
    private int _newMsgCount;
    private Routine? _cNewMsg, _rebuilding;

    protected virtual bool NeedWait4Rebuild => false;

    private ScrollView ScrollRect => _vlist.scrollRect;

    private float AboveBottom => ScrollRect.Content!.Rect!.Height - ScrollRect.Content.Rect.AnchoredPosition.Y - ScrollRect.Rect.Height;

    public void SetChatTypeAndRebuildContent(RoomType type)
    {
        _vlist.ClearList();
        _chatType = type;
        HideNewMsgBtn();
        _cNewMsg?.Stop();
        _rebuilding?.Stop();
        if (Node.ActiveInTree) _rebuilding = Run(RebuildContent());
    }

    public void HideLoading() => _loading.SetActive(false);

    protected static HeadClickInfo GetChatInfo(int uid) => new(Language.GetText("UI.HeadOption.chat"), () => OpenPrivateChat(uid));

    /// <summary>Of a line without an extra.</summary>
    protected static int PlainPrefabIndex(ChatMsg message) =>
        message.isSystem ? 2
        : message.IsOwn ? 0
        : 1;

    /// <summary>The words of a player's line, or its extra.</summary>
    protected static void SetContent(Node row, ChatMsg message, RoomType roomType)
    {
        if (message.extralInfo is not null && row.Get<IChatExtraInfo>() is { } card)
            card.SetExtraInfo(message, roomType);
        else row.Require<UIChatNormalMsg>().SetMsg(message.msg);
    }

    protected abstract int GetItemPrefabIndex(int index);

    protected abstract void OnRequestItem(VirtualListItem item);

    protected abstract bool NeedAddItem(NewMsgInfo info);

    protected abstract void RebuildList();

    protected override void Awake()
    {
        Global.Assets.loadingPrefab?.Instantiate(_loading);
        _newMsgBtn?.Clicked += () => Run(ResetVerPos());
        _vlist.RequestInterval = 0;
        _vlist.AllowReverseRequest = true;
        _vlist.GetItemPrefabIndex = GetItemPrefabIndex;
        _vlist.OnRequestItem = OnRequestItem;
        _vlist.OnInited = () => ScrollRect.VerticalPosition = 0;
    }

    protected override void OnEnable()
    {
        _listeners.On<NewMsgInfo>(EventNames.ChatNewMsg, OnChatNewMsg);
        _listeners.On<RoomType>(EventNames.ChatJoinRoomSucc, OnJoinRoom);
    }

    protected override void OnDisable() => _listeners.Clear();

    protected override void LateUpdate()
    {
        if (_newMsgCount > 0 && AboveBottom < AtBottom) HideNewMsgBtn();
    }

    private IEnumerator RebuildContent()
    {
        _loading.SetActive(true);
        while (NeedWait4Rebuild) yield return null;
        HideLoading();
        RebuildList();
        _vlist.ForceRebuildLayout();
        yield return Wait.Frames(2);
        ScrollRect.VerticalPosition = 0;
    }

    // The room's record is empty now; the last lines that follow are no news.
    private void OnJoinRoom(RoomType type)
    {
        if (type == _chatType) SetChatTypeAndRebuildContent(type);
    }

    private void OnChatNewMsg(NewMsgInfo info)
    {
        if (!NeedAddItem(info)) return;
        _vlist.AddItems(1);
        if (_rebuilding is { IsDone: false }) return;

        // Lines that come in a burst must not look as if the player had scrolled up.
        bool isFollowing = _cNewMsg is { IsDone: false };
        _cNewMsg?.Stop();
        if (isFollowing || AboveBottom <= FollowDistance) _cNewMsg = Run(ScrollRect.GlideToFoot());
        else CountNewMsg();
    }

    private void CountNewMsg()
    {
        _newMsgCount++;
        _newMsgBtn?.Node.SetActive(true);
        _newMsgBtn?.Node.GetBelow<Text>()?.Value =
            (_newMsgCount > MostCounted ? $"{MostCounted}+" : $"{_newMsgCount}") + Language.GetText("UI.MyFriends.newMsg");
    }

    private IEnumerator ResetVerPos()
    {
        ScrollRect.Velocity = default;
        ScrollRect.VerticalPosition = 0;
        HideNewMsgBtn();
        yield return Wait.EndOfFrame;
        ScrollRect.VerticalPosition = 0;
    }

    private void HideNewMsgBtn()
    {
        _newMsgCount = 0;
        _newMsgBtn?.Node.SetActive(false);
    }
}
