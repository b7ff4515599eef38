namespace Tidewarden.Client;

/// <summary>A pack of coins, energy or diamonds, or a prop.</summary>
public class UIShopItemNormal : UIShopItemBase
{
    private const float PayDelay = 0.1f;

    [Bound] protected UIProductPrice _price = null!;
    [Bound] protected UIProductPrice _fakePrice = null!;
    [Bound] protected Text? _nameText;

    [Bound] private UICdnImage? _insetImage;
    [Bound] private RewardPreviewItem? _preview;
    [Bound] private Image? _numIcon;
    [Bound] private Text? _numText;
    [Bound] private Text? _oldNumText;

    /// <summary>Its clip plays before the store covers the page.</summary>
    [Bound] private ClipPlayer? _btnAnim;

    protected UserActionModules _modules = new(ReportPrimaryModuleID.pay);

    protected override void OnItemAwake()
    {
        Listeners.On(EventNames.LocalPaymentChannelChange, () =>
        {
            SetPrice();
            SetReward();
            SetNum();
            SetTags();
        });
    }

    protected override void SetBg()
    {
        base.SetBg();
        if (Item.InsetImageList is [not "" and var inset, ..])
            _insetImage?.Url = LocalisedPictures.UrlOf(inset);
    }

    protected override void SetReward()
    {
        _preview?.SetItem(Item.GetLocalRewardDetail());
        _nameText?.Value = Item.Title;
        if (_numIcon is not null) CoroutineProxy.Start(PropertyUtils.SetRewardIcon(_numIcon, Item.RewardDetail));
    }

    protected override void SetNum()
    {
        string Shown(long amount) => Item.buyType == ShopType.Money ? Utils.ShortenMoney(amount) : Utils.FormatNum(amount);

        _numText?.Value = Shown(Item.GetLocalBuyNumTotal());
        _oldNumText?.Value = Shown(Item.GetLocalBuyNumOriginal());
        _oldNumText?.Node.SetActive(Item.SendNum > 0);
    }

    protected override void SetPrice()
    {
        _price.SetShopItem(Item);
        _fakePrice.SetShopItem(Item);
    }

    protected virtual void OnTransactionSuccess() { }

    protected override void OnShopBtnClicked()
    {
        if (Item.IsPaidInCash)
        {
            var record = new ReportOptionalData(
                ReportAction.ClickPay, ReportOperationType.Active, _modules, LocalPayManager.Instance.GetCurrentReportChannel(Item.pid));
            record.SetProp(Item);
            record.SetModelID(_modules.ModelID);
            ReportHelper.ReportToDataCenter(record);
        }

        if (!CheckDailyLimit()) return;
        if (Item.IsPaidInCash) GameStateUtils.DisableInputUntil(Pay(Item));
        else if (CheckTrade())
            TradeController.TradeGoods(new TradeController.Param(Item, _modules, OnTransactionSuccess));
    }

    private IEnumerator Pay(ShopListItem item)
    {
        if (_btnAnim?.Play().Clip is { } highlighted) yield return Wait.Seconds(highlighted.Length + PayDelay);
        PayReportCache.Instance.SetOperation(_modules);
        PayController.Pay(new PayController.Param { item = item, modules = _modules, onPaySuccess = OnTransactionSuccess });
    }
}
