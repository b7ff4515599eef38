namespace Tidewarden.Client;

/// <summary>The gold cards that can be sent and asked for now.</summary>
[EndsWith(ActivityName.GoldCardExchange)]
public sealed class UIGoldCardExchange : UIWin
{
    [Bound] private Node _cardContainer = null!;
    [Bound] private Text _leftTimeText = null!;
    [Bound] private Template _goldCardItemPrefab = null!;

    private readonly List<GoldCardExchangeItem> _cardItemList = [];

    protected override void OnOpen(object? openParams)
    {
        List<int> cards = (ActivityCenterMgr.Instance.GetActDataByID(ActivityName.GoldCardExchange) as ActDataGoldCardExchange)?.cardIdList ?? [];
        while (_cardItemList.Count < cards.Count) _cardItemList.Add(_goldCardItemPrefab.Instantiate<GoldCardExchangeItem>(_cardContainer));
        for (int i = 0; i < _cardItemList.Count; i++)
        {
            _cardItemList[i].Node.SetActive(i < cards.Count);
            if (i < cards.Count) _cardItemList[i].SetItem(GuardCardMgr.Instance.GetCardData(cards[i]));
        }

        Run(ActivityCountDown.Show(ActivityName.GoldCardExchange, _leftTimeText, "legendaryExchange.countDownText", showsEnd: false));
        ActivityCenterMgr.Instance.RefreshActivityNotice(ActivityName.GoldCardExchange);
    }
}
