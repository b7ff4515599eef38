namespace Tidewarden.Client;

/// <summary>An ask for a card.</summary>
public sealed class ChatItemUnionDotationCard : ChatItemUnionDotationBase
{
    [Bound] private Node _cardContainer = null!;
    [Bound] private Template _cardItem = null!;

    private UIUnionDonationCardItem _cardTile = null!;

    protected override string[] CountEvents { get; } = [EventNames.GuardCardNumChange];

    protected override bool IsOpen => GuardCardMgr.Instance.CanShowEntrance();

    protected override string Content => UnionDotationCardData.Instance.GetCardGroupNameById(Extra!.PropData.SubKey);

    protected override long OwnNum => Card.TotalNum;

    protected override bool IsAllFriendSend => Card.IsAllReceiveCard;

    /// <summary>Looked up at each read: every load of the album makes new records.</summary>
    private GuardCardCardData Card => GuardCardMgr.Instance.GetCardData(Extra!.PropData.SubKey);

    public override void SetExtraInfo(ChatMsg message, MyChatMgr.RoomType roomType)
    {
        base.SetExtraInfo(message, roomType);
        if (Extra is null) return;
        _cardTile.SetItem(Card, null);
        _cardContainer.SetActive(true);
    }

    protected override void OnAwake()
    {
        base.OnAwake();
        _cardTile = _cardItem.Instantiate<UIUnionDonationCardItem>(_cardContainer);
        _cardContainer.SetActive(false);
    }

    protected override bool IsOnline(UnionDotationExtraMsg extra) => IsOpen;

    protected override string GetSpecialObstacle() => Card.IsSendable ? "" : "CardCannotSend";

    // Not run by the row, which may scroll away before the answer has come.
    protected override void Send(UnionDotationExtraMsg extra)
    {
        FriendData friend = FriendMgr.Instance.GetFriendByUid(SenderId);
        CoroutineProxy.Start(GuardCardMgr.Instance.RequestSendCard(
            friend, extra.PropData.SubKey, OnAnswer, TradeSrc.UnionDotation, extra.MsgIdText));

        void OnAnswer(bool isSuccess, int code, int contribution) => OnSent(extra, isSuccess, code, contribution);
    }
}
