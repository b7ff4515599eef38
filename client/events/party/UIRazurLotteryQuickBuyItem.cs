namespace Tidewarden.Client;

/// <summary>One pack, for gems or for real money.</summary>
public sealed class UIRazurLotteryQuickBuyItem : Component
{
    private static readonly ReportModules Modules = new(ReportPrimaryModuleID.action, ReportSecondaryModuleID.DodivUvozi);

    [Bound] private RewardPreviewItem _rewardItem = null!;
    [Bound] private Node _flagGo = null!;
    [Bound] private Text _flagText = null!;
    [Bound] private Button _buyBtn = null!;
    [Bound] private Text _priceText = null!;

    /// <summary>Beside a price in gems.</summary>
    [Bound] private Node _gemGo = null!;

    private readonly Listeners _listeners = new();
    private ShopListItem? _itemData;

    public void SetItem(ShopListItem? item)
    {
        if (item is null) return;
        _itemData = item;
        if (item.reward.RewardCount > 0) _rewardItem.SetItem(item.RewardDetail);
        _gemGo.SetActive(item.GetCostCurrencyType() == CostCurrencyType.Diamond);
        SetPriceText();
        _flagGo.SetActive(item.flagType is FlagType.Hot or FlagType.BestValue);
        if (_flagGo.Active)
            _flagText.Value = Language.GetText($"RazurLotteryQuickBuyPanel.FlagText_{(int)item.flagType}");
    }

    protected override void Awake()
    {
        _buyBtn.Clicked += OnClickBuyBtn;
        _listeners.On(EventNames.LocalPaymentChannelChange, SetPriceText);
        _listeners.On(EventNames.PayOfficalBack, SetPriceText);
    }

    protected override void OnDestroy() => _listeners.Clear();

    private void SetPriceText()
    {
        if (_itemData is not { pid: not "" } item) return;
        if (item.GetCostCurrencyType() == CostCurrencyType.Diamond) _priceText.Value = item.price;
        else if (item.IsPaidInCash) _priceText.Value = item.IsOfficalPriceSynced(false) ? item.GetLocalPrice() : "";
    }

    private void OnClickBuyBtn()
    {
        if (_itemData is not { pid: not "" } item) return;
        if (item.IsPaidInCash) PayController.Pay(new() { item = item, modules = Modules });
        else if (item.GetCostCurrencyType() == CostCurrencyType.Diamond)
            TradeController.TradeGoods(new(item, Modules));
    }
}
