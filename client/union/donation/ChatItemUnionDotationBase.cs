namespace Tidewarden.Client;

/// <summary>
/// The row of a member's ask, with the button by which others give. What has become of it stands on the message, and so outlives the row.
/// </summary>
public abstract class ChatItemUnionDotationBase : UIChatMsgBase, IChatExtraInfo
{
    protected const float TipSeconds = 2;

    /// <summary>After these refusals, "all of yours came from friends", a later try may succeed.</summary>
    private const int PieceLocked = (int)pb.ZALT_ERR.EPicSendPicLock, BirdLocked = (int)pb.ZALT_ERR.ESlingshotSendBabyLock;

    private readonly Listeners _itemListeners = new();

    [Bound] private Text _contentText = null!, _askText = null!;
    [Bound] private Text? _ownNumText = null;
    [Bound] private Button _sendBtn = null!;

    private ChatMsg? _chatMsg;

    protected UnionDotationExtraMsg? Extra { get; private set; }

    protected int SenderId => _chatMsg?.senderID ?? 0;

    /// <summary>The events after which the player may have more or less to give.</summary>
    protected abstract string[] CountEvents { get; }

    /// <summary>Whether anything of the row's kind can be given at all now.</summary>
    protected abstract bool IsOpen { get; }

    protected abstract string Content { get; }

    protected abstract long OwnNum { get; }

    protected abstract bool IsAllFriendSend { get; }

    public virtual void SetExtraInfo(ChatMsg message, MyChatMgr.RoomType roomType)
    {
        _chatMsg = message;
        Extra = message.extralInfo as UnionDotationExtraMsg;
        if (Extra is not null) _contentText.Value = Content;
        _askText.Value = Extra is { IsInOwnWords: true } ? message.msg : Language.GetText("Union.Dotation.Chat.ask");
        RefreshBtn();
    }

    protected abstract void Send(UnionDotationExtraMsg extra);

    protected abstract bool IsOnline(UnionDotationExtraMsg extra);

    /// <summary>The key of what else forbids the gift; empty when nothing does.</summary>
    protected virtual string GetSpecialObstacle() => "";

    protected override void OnAwake()
    {
        base.OnAwake();
        _sendBtn.Clicked += () =>
        {
            if (CheckSend(showTips: true)) Send(Extra!);
        };
    }

    protected override void OnItemEnable()
    {
        base.OnItemEnable();
        RefreshBtn();
        foreach (string news in CountEvents) _itemListeners.On(news, RefreshBtn);
    }

    protected override void OnItemDisable()
    {
        base.OnItemDisable();
        _itemListeners.Clear();
    }

    /// <summary>The answer to a gift, be the row still there or not.</summary>
    protected void OnSent(UnionDotationExtraMsg extra, bool isSuccess, int code, int contribution)
    {
        extra.canSend = code is PieceLocked or BirdLocked or HTTP.UnknowErrorCode; // the last means that no answer came: the player may try again
        if (isSuccess)
        {
            extra.hasReceive = true;
            UnionDotationData.Report(extra.PropData.PropertyKey, ReportAction.DonateProp);
            if (contribution > 0) RewardMgr.Instance.GetDisplayParamsForContribution(contribution).Display();
        }

        if (!IsDestroyed) RefreshBtn();
    }

    private bool CheckSend(bool showTips)
    {
        if (Extra is not { canSend: true } extra) return false;
        string obstacle = GetObstacle(extra);
        if (showTips && obstacle != "") TopTip.Show(Language.GetText($"Union.Dotation.Chat.TopTips.{obstacle}"));
        return obstacle == "";
    }

    private string GetObstacle(UnionDotationExtraMsg extra)
    {
        if (extra.hasReceive) return "HasReceive";
        if (UserData.ServerTime >= extra.ExpireTimestamp)
        {
            Debug.Log("[ChatItemUnionDotation] expire = ", extra.ExpireTimestamp, " serverTime = ", UserData.ServerTime);
            return "HasExpire";
        }

        return !IsOnline(extra) ? "ActivityOffline"
            : !UnionData.Instance.IsUnionMemberByUId(SenderId) ? "HasLeft"
            : OwnNum < extra.PropData.Num ? "NotEnough"
            : IsAllFriendSend ? "IsAllFriendSend"
            : GetSpecialObstacle();
    }

    private void RefreshBtn()
    {
        bool isLocked = _chatMsg is null || Extra is null || _chatMsg.IsOwn || !IsOpen;
        Utils.SetButtonLocked(_sendBtn, isLocked);
        _sendBtn.Node.SetActive(_chatMsg is not { IsOwn: true }); // nobody gives to themselves

        // A row is used again for other asks.
        _ownNumText?.Value = isLocked ? "" : Language.GetText("Union.Dotation.Chat.Tips.OwnNum", OwnNum);
        if (!isLocked) Utils.SetGreyStatusRecursively(_sendBtn.Node, CheckSend(showTips: false));
    }
}
