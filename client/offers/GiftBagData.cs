using pb;

namespace Tidewarden.Client;

/// <summary>One offer: a product of the catalogue, and how its row of the show table wants it shown.</summary>
public class GiftBagData(string productID, string Type = "", string giftId = "", int ModelID = 0)
{
    public GiftBagData(ShopListItem item, string giftBagType, string activityName) : this(item.pid, giftBagType) =>
        (SelfProductInfo, activityID) = (item, activityName);

    public string productID { get; } = productID;
    public string Type { get; } = Type;
    public string giftId { get; } = giftId;
    public int ModelID { get; } = ModelID;
    public string activityID { get; } = "";
    public int DailyMaxCount { get; set; } = 1;

    public ShopListItem SelfProductInfo
    {
        get => field is { pid: not "" } ? field : field = ProductMgr.Instance.GetItemByPid(productID);
        private init;
    }

    /// <summary>Until then the members below say nothing.</summary>
    public bool IsShowInfoSyned => ProductMgr.Instance?.IsDataBack(checkGiftBag: true) == true;

    public double DiscountRate => ShowCfg.DiscountRate / 100.0;
    public GiftBagDiscountType DiscountType => (GiftBagDiscountType)ShowCfg.ShowDisType;
    public bool IsShowRealPrice => ShowCfg.IsShowPrice == 1;
    public bool IsShowFakePrice => ShowCfg.IsShowFakePrice == 1;

    private GiftBagShowInfoConfig ShowCfg => ProductMgr.Instance.GetGiftBagShowCfg(productID);

    /// <summary>How much more it holds or how much less it costs; empty when it claims neither.</summary>
    public string GetFakeDiscountText(bool singleLine, bool orginSize) => DiscountType switch
    {
        GiftBagDiscountType.SendMore =>
            OfferTexts.More(singleLine ? "UI.SendMoreTip.SingleLine" : orginSize ? "UIShop.Tag.More" : "GiftBag.Tips.ExtraGiftText", DiscountRate),
        GiftBagDiscountType.Discount =>
            OfferTexts.Discount(
                singleLine ? "UI.DiscountTip.SingleLine" : orginSize ? "UIShop.Tag.Discount" : "GiftBag.Tips.DiscountText", DiscountRate),
        _ => "",
    };
}
