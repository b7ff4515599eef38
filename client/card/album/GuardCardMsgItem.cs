using pb;

namespace Tidewarden.Client;

/// <summary>One line of the card messages.</summary>
public sealed class GuardCardMsgItem : Component
{
    private const int Nobody = 0, ExpiredCard = 1, Received = 1;

    [Bound] private Text _contentText = null!, _timeText = null!;
    [Bound] private PlayerInfoUI _nameInfo = null!;
    [Bound] private Node _universalCardTip = null!, _universalCardPicture = null!, _headArea = null!;

    public void SetItem(GuardCardMessageItem message)
    {
        _timeText.Value = Utils.GetTimeStringBeforeNow((int)Math.Max(0, UserData.ServerTime - message.Time));
        bool isExpiry = message.Fuid == Nobody && message.CardId == ExpiredCard;
        foreach (Node part in (Node[])[_headArea, _nameInfo.Node, _contentText.Node]) part.SetActive(!isExpiry);
        foreach (Node part in (Node[])[_universalCardTip, _universalCardPicture]) part.SetActive(isExpiry);
        if (isExpiry) return;

        FriendData friend = FriendMgr.Instance.GetFriendByUid((int)message.Fuid);
        _nameInfo.Init(new PlayerInfoUI.PlayerInfoUIParam(friend.BaseData));
        _contentText.Value = Language.GetText(message.Type == Received ? "GuardCard.Msg.ReceiveFriendCard" : "GuardCard.Msg.SendFriendCard",
            Text.Literal(friend.Name), GuardCardMgr.Instance.GetCardData((int)message.CardId).Name);
    }
}
