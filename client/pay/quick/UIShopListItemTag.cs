namespace Tidewarden.Client;

/// <summary>The one thing that is best about a product, on a quick purchase.</summary>
public sealed class UIShopListItemTag : Component
{
    [Bound] private Text _text = null!;

    public void Init(ShopListItem? item)
    {
        _text.Value = item is null ? "" : OfferOf(item) ?? FlagOf(item);
        Node.SetActive(_text.Value != "");
    }

    public void HideTag() => Node.SetActive(false);

    private static string FlagOf(ShopListItem item) => item.flagType == FlagType.None ? "" : OfferTexts.Flag(item.flagType);

    private static string? OfferOf(ShopListItem item)
    {
        if (item.buyType is not (ShopType.GuardCardBoxMoney or ShopType.GuardCardBoxDiamond))
        {
            return item.DiscountRate > 0 ? OfferTexts.Discount("UI.ShopItem.DiscountTip", item.DiscountRate, "#.#")
                : item.SendRate > 0 ? OfferTexts.More("UI.ShopItem.SendTip", item.SendRate)
                : null;
        }

        int boxType = item.RewardDetail.SubKey;
        int extra = GuardCardMgr.Instance.GetExtraSendNum(boxType);
        var activity = ActivityCenterMgr.Instance.GetActDataByID(ActivityName.GuardCardExtraSend) as ActDataGuardCardExtraSend;
        int usual = activity?.GetOriginBuyNum((GuardCardBoxType)boxType) ?? 0;
        return extra > 0 ? Language.GetText("UI.ShopItem.SendTip", extra * 100 / Math.Max(1, usual)) : null;
    }
}
