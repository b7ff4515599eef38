namespace Tidewarden.Client;

/// <summary>Where the store asks the player to pay.</summary>
public sealed class StoreSheet : Component
{
    [Bound] private RewardPreviewItem _goods = null!;

    /// <summary>Stands for a subscription, which is more than the first of its gifts, and for the season pass, which has none.</summary>
    [Bound] private Node _crown = null!;

    [Bound] private Text _title = null!;
    [Bound] private Text _description = null!;
    [Bound] private Text _price = null!;
    [Bound] private Text _purse = null!;

    /// <summary>A routine. Backing out is a no.</summary>
    internal static IEnumerator Ask(string productId, Action<bool> answer) =>
        PhoneSheet.Ask(
            "Desktop/StoreSheet",
            sheet => sheet.Require<StoreSheet>().Open(ProductMgr.Instance.GetItemByPid(productId)),
            isYes => answer(isYes == true));

    private void Open(ShopListItem item)
    {
        Show(item);
        Run(ProductMgr.Instance.WatchSale(item.GroupType, () => Show(item)));
        DesktopStore.LookIntoPurse((left, isFull) =>
        {
            if (!IsDestroyed) _purse.Value = Language.GetText(isFull ? "Desktop.store.purseFull" : "Desktop.store.purse", left);
        });
    }

    private void Show(ShopListItem item)
    {
        var goods = new RewardData(item.reward);
        int times = PayController.s_param.item?.pid == item.pid ? PayController.s_param.extraTimes : 1;
        if (goods.RewardCount > 0)
        {
            goods.RewardList[0].minNum = item.BuyNumTotal * times;
            goods.RewardList[0].maxNum = item.BuyNumTotal * times;
        }

        bool isSubscription = item.buyType == ShopType.Subscription;
        bool isPass = item.buyType == ShopType.Pass;
        _crown.SetActive(isSubscription || isPass);
        _goods.SetItem(goods.RewardCount > 0 && !isSubscription ? goods.RewardList[0] : null);
        _title.Value = item.Title;
        _description.Value = isSubscription ? Language.GetText("Desktop.store.subscription")
            : isPass ? Language.GetText("Desktop.store.pass")
            : PropertyUtils.GetRewardDescription(goods);
        _price.Value = item.IsOfficalPriceSynced(false) ? item.price : "";
    }
}
