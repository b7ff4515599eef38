namespace Tidewarden.Client;

/// <summary>Sells the pass, and shows all that its track holds.</summary>
[EndsWith(ActivityName.Pass)]
public sealed class UIPassBuyPass : UIWin
{
    [Bound] private Button _closeBtn = null!;
    [Bound] private Button _buyBtn = null!;
    [Bound] private Node _listContent = null!;
    [Bound] private Template _rewardItemPrefab = null!;
    [Bound] private Text _discountText = null!;
    [Bound] private UIProductPrice _priceUI = null!;
    [Bound] private UIProductPrice _fakePriceUI = null!;
    [Bound] private Node _discountGO = null!;
    [Bound] private Node _loading = null!;
    [Bound] private Node _channelSelectTrans = null!;

    private readonly List<UIPassRewardItem> _items = [];
    private PassPurchase _purchase = null!;
    private Routine? _pricing;

    protected override void OnAwake()
    {
        _purchase = new PassPurchase(this, _channelSelectTrans);
        _closeBtn.Clicked += CloseWithoutParam;
        _buyBtn.Clicked += () => _purchase.OnBuyButtonClicked(report: true);
    }

    protected override void OnWinEnable()
    {
        Listeners.On<ShopListItem>(EventNames.PaySucc, _purchase.OnPaySuccess);
        Listeners.On(EventNames.PayOfficalBack, FreshPrice);
        Listeners.On(EventNames.LocalPaymentChannelChange, FreshPrice);
    }

    protected override void OnOpen(object? openParams)
    {
        UIPassRewardItem.Fill(_items, _rewardItemPrefab, _listContent, PassMgr.Instance.Data.AllPassReward.RewardList, canShowDetail: true);
        FreshPrice();
    }

    private void FreshPrice()
    {
        _pricing?.Stop();
        _pricing = Run(SetPriceText());
    }

    private IEnumerator SetPriceText()
    {
        _discountGO.SetActive(false);
        _loading.SetActive(true);
        if (!ProductMgr.Instance.IsDataBack(false)) yield return ProductMgr.Instance.WaitForData();
        if (PassMgr.Instance.GetBuyPassGiftBagData() is not { } bag)
        {
            _loading.SetActive(false);
            yield break;
        }

        while (!bag.IsShowInfoSyned) yield return null;
        _loading.SetActive(false);
        _purchase.ShowLocalPayChannel(bag.productID);
        _discountText.Value = bag.GetFakeDiscountText(singleLine: false, orginSize: true);
        _priceUI.SetGiftBagData(bag);
        _fakePriceUI.SetGiftBagData(bag);
        _discountGO.SetActive(bag.DiscountRate > 0);
    }
}
