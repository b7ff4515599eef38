namespace Tidewarden.Client;

/// <summary>Offers the pass after a free claim, with the paid rewards that wait already.</summary>
[EndsWith(ActivityName.Pass)]
public sealed class UIPassBuyPassTips : UIWin
{
    [Bound] private Button _closeBtn = null!;
    [Bound] private Button _buyBtn = null!;
    [Bound] private Node _listContent = null!;
    [Bound] private Template _rewardItemPrefab = null!;
    [Bound] private Node _channelGroupTrans = null!;

    private readonly List<UIPassRewardItem> _items = [];
    private PassPurchase _purchase = null!;

    protected override void OnAwake()
    {
        _purchase = new PassPurchase(this, _channelGroupTrans);
        _closeBtn.Clicked += CloseWithoutParam;
        _buyBtn.Clicked += () => _purchase.OnBuyButtonClicked(report: false);
    }

    protected override void OnWinEnable()
    {
        Listeners.On<ShopListItem>(EventNames.PaySucc, _purchase.OnPaySuccess);
        Listeners.On(EventNames.LocalPaymentChannelChange, InitList);
    }

    protected override void OnOpen(object? openParams) => InitList();

    private void InitList()
    {
        PassRuntimeData data = PassMgr.Instance.Data;
        RewardData waiting = data.GetAllRewardByLevel(data.CurrentLevel - 1, 0, checkIsGot: true, includeFree: false);
        UIPassRewardItem.Fill(_items, _rewardItemPrefab, _listContent, waiting.RewardList, canShowDetail: true);
        if (PassMgr.Instance.GetBuyPassShopItem() is { } item) _purchase.ShowLocalPayChannel(item.pid);
    }
}
