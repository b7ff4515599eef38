namespace Tidewarden.Client;

/// <summary>The package under the quick-buy pop-up.</summary>
public sealed class QuickBuyPropPackage : Component
{
    [Bound] private List<RewardPreviewItem> _previews = [];
    [Bound] private Text _titleText = null!;
    [Bound] private Node _tag = null!;
    [Bound] private Text _tagText = null!;
    [Bound] private Text _limitText = null!;
    [Bound] private UIProductPrice _price = null!;
    [Bound] private UIProductPrice _fakePrice = null!;

    /// <summary>False, and hidden, when there is none or it is sold out for today.</summary>
    public bool Init(ShopListItem? item)
    {
        bool isOnSale = item is { pid: not "", IsTriggerDailyLimit: false };
        Node.SetActive(isOnSale);
        if (!isOnSale) return false;

        var bag = new GiftBagData(item!, "", "");
        _titleText.Value = item!.PackageTitle;
        _limitText.Value = Language.GetText("UI.Shop.shopPackageLimit", item.MaxDailyLimit);
        _price.SetGiftBagData(bag);
        _fakePrice.SetGiftBagData(bag);
        item.GetLocalReward().ShowForRewardPreviewItem(_previews);
        StopRoutines();
        Run(ShowTag(bag));
        return true;
    }

    private IEnumerator ShowTag(GiftBagData bag)
    {
        _tag.SetActive(false);
        while (!bag.IsShowInfoSyned) yield return null;
        _tagText.Value = bag.GetFakeDiscountText(singleLine: true, orginSize: true);
        _tag.SetActive(_tagText.Value != "");
    }
}
