namespace Tidewarden.Client;

/// <summary>The gold cards that can be sent and asked for now.</summary>
[EndsWith(ActivityName.GoldCardExchange)]
[TradesWithFriends]
public sealed class UIGoldCardExchange : UIWin
{
    [Bound] private Node _cardContainer = null!;
    [Bound] private Text _leftTimeText = null!;
    [Bound] private Template _goldCardItemPrefab = null!;

    private readonly List<GoldCardExchangeItem> _cardItemList = [];

    protected override void OnOpen(object? openParams)
    {
        var activity = ActivityCenterMgr.Instance.GetActDataByID(ActivityName.GoldCardExchange) as ActDataGoldCardExchange;
        List<int> ids = activity?.cardIdList ?? [];

        // Left out are cards that come later than their group, which is open already: they can be neither had nor asked for yet.
        GuardCardCardData[] cards =
            [.. ids.Select(GuardCardMgr.Instance.GetCardData).Where(card => !card.IsLocking || !GuardCardMgr.Instance.IsGroupUnlock(card.GroupId))];
        while (_cardItemList.Count < cards.Length)
            _cardItemList.Add(_goldCardItemPrefab.Instantiate<GoldCardExchangeItem>(_cardContainer));
        for (int i = 0; i < _cardItemList.Count; i++)
        {
            _cardItemList[i].Node.SetActive(i < cards.Length);
            if (i < cards.Length) _cardItemList[i].SetItem(cards[i]);
        }

        Run(ActivityCountDown.Show(ActivityName.GoldCardExchange, _leftTimeText, "legendaryExchange.countDownText", showsEnd: false));
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.GoldCardExchange);
    }
}
