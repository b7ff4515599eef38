namespace Tidewarden.Client;

/// <summary>Confirms a pack of coins or energy.</summary>
public sealed class UIShopSimpleVerify : TradeConfirmWindow
{
    [Bound] private Text _numText = null!;
    [Bound] private Text _oldNumText = null!;
    [Bound] private UIProductPrice _price = null!;
    [Bound] private UIProductPrice _fakePrice = null!;

    protected override int Times => 1;

    protected override void Fill()
    {
        _numText.Value = Utils.FormatNum(Item.GetLocalBuyNumTotal());
        _oldNumText.Value = Utils.FormatNum(Item.GetLocalBuyNumOriginal());
        _oldNumText.Node.SetActive(Item.SendNum > 0);
        _price.SetShopItem(Item);
        _fakePrice.SetShopItem(Item);
    }

    [WindowSample(WinID.UIShopSimpleVerify)]
    private static TradeController.Param Sample() => Sample(ShopType.Money, PropertyNames.Money, 500_000, 0, 20);
}
