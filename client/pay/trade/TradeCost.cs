namespace Tidewarden.Client;

/// <summary>The cost on a buy button, with the currency's icon, and the struck-through one above it.</summary>
public sealed class TradeCost : Component
{
    [Bound] private Text _priceText = null!;
    [Bound] private Text _oldPriceText = null!;
    [Bound] private Node _oldPrice = null!;
    [Bound] private List<Image> _icons = [];
    [Bound] private Sprite _diamondIcon = null!;
    [Bound] private Sprite _coinIcon = null!;

    /// <summary>The text's sizes. A cost in coins is a longer number than one in diamonds.</summary>
    [Bound] private float _diamondSize = 40, _coinSize = 26;

    /// <summary>A cost of 0 shows nothing.</summary>
    public void Show(ShopListItem item, int times, long cost)
    {
        bool inCoins = item.GetCostCurrencyType() == CostCurrencyType.Money;
        foreach (Image icon in _icons) icon.Sprite = inCoins ? _coinIcon : _diamondIcon;
        _priceText.Size = inCoins ? _coinSize : _diamondSize;
        _priceText.Value = cost == 0 ? "" : Utils.FormatNum(cost);
        _oldPrice.SetActive(cost != 0 && item.Discount > 0);
        _oldPriceText.Value = Utils.FormatNum(item.FullPrice * times);
    }

    public void Clear() => Show(new ShopListItem(), 0, 0);
}
