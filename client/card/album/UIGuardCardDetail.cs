namespace Tidewarden.Client;

/// <summary>One card of the player's, and the way to send it to a friend.</summary>
[TradesWithFriends]
public sealed class UIGuardCardDetail : UIWin<UIGuardCardDetail.GuardCardDetailOpenParam>
{
    [Bound] private Template _cardItemPrefab = null!;
    [Bound] private Node _cardParent = null!;
    [Bound] private Button _sendButton = null!, _lockedSendButton = null!;

    private GuardCardCardItem _cardItem = null!;
    private GuardCardCardData _card = null!;
    private bool _isForceShowContent;
    private int _sendTimes;

    /// <param name="isForceShowContent">Face up, also without a copy.</param>
    public static IEnumerator Show(GuardCardCardData card, bool isForceShowContent) =>
        UIManager.Instance.OpenWin(WinID.UIGuardCardDetail, null, new GuardCardDetailOpenParam(card, isForceShowContent));

    protected override void OnAwake()
    {
        _cardItem = _cardItemPrefab.Instantiate<GuardCardCardItem>(_cardParent);
        _sendButton.Clicked += Send;
        _lockedSendButton.Clicked += Send;
    }

    protected override void OnOpen(GuardCardDetailOpenParam param)
    {
        _card = param.Data;
        _isForceShowContent = param.IsForceShowContent;
        _sendTimes = 0;
        SetContent();
    }

    [WindowSample(WinID.UIGuardCardDetail)]
    private static GuardCardDetailOpenParam Sample() => new(GuardCardMgr.Instance.GetCardData(107), IsForceShowContent: true);

    private void SetContent()
    {
        _cardItem.SetItem(_card, enableClick: false, showNum: true, showBestCardEffect: true);
        if (_isForceShowContent) _cardItem.ForceShowContent();
        _cardItem.SetExchangeIcon(false);
        _sendButton.Node.SetActive(_card.IsSendable);
        _lockedSendButton.Node.SetActive(!_card.IsSendable);
    }

    private void Send()
    {
        if (Refusal() is { } text)
        {
            TopTip.Show(Language.GetText(text));
            return;
        }

        _sendTimes++;
        TradeSystemMgr.Instance.ShowTradeFriendList(TradeSource.GuardCard, _ => SetContent(), _card.Id, _sendTimes);
    }

    private string? Refusal() =>
        _card.IsRestrictedSendCardType ? "GuardCard.Tips.SendCardStarLimit"
        : !GuardCardMgr.Instance.IsSendable ? "GuardCard.Tips.SendNoEnable"
        : _card.TotalNum <= 1 ? "GuardCard.Tips.SendNoEnough"
        : GuardCardMgr.Instance.IsSendLimit ? "GuardCard.Tips.SendTimesLimit"
        : _card.IsAllReceiveCard ? "GuardCard.Tips.SendIsAllReceive"
        : null;

    public sealed record GuardCardDetailOpenParam(GuardCardCardData Data, bool IsForceShowContent);
}
