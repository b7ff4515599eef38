using Tidewarden.Client;

namespace Tidewarden.Play;

public static class ShopSteps
{
    [Step("expect-catalogue", "the products, the store's prices and the local channels have come")]
    public static PlaySession ExpectCatalogue(this PlaySession play) => play.Until(
        () => ProductMgr.Instance is { Channels.IsSettled: true } products && products.GetOfficialParam().Count == 0 && ShopMgr.Instance.IsConfigBack,
        () => "they have not");

    [Step("shop", "goes to the shop, and waits until it has scrolled to this group: Money, Energy, Prop, Diamond ...")]
    public static PlaySession Shop(this PlaySession play, ShopGroupType group)
    {
        ShopMgr.Instance.JumpToShop(group);
        return play.ExpectPage("Shop").Expect($"{group}Group/Name").Seconds(1);
    }

    [Step("quick-buy", "opens the quick-buy pop-up for a prop, in a skin (Orange or Red); one in Red holds coins and energy")]
    public static PlaySession QuickBuy(this PlaySession play, string prop, QuickBuyProp.SkinType skin = QuickBuyProp.SkinType.Orange)
    {
        RewardData? contents = skin == QuickBuyProp.SkinType.Red ? new([new RewardDetailData("money", 500, 500), new("tili", 2, 2)]) : null;
        Routine opening = QuickBuyProp.Buy(prop, new ReportModules(ReportPrimaryModuleID.pet), skin, contents, showVipOnClose: false);
        return play.Until(() => opening.IsDone, () => "it is still loading").Seconds(0.5);
    }

    [Step("type-card", "fills the card window with a number and a serial, and chooses an amount (20,000) if one is given")]
    public static PlaySession TypeCard(this PlaySession play, string number, string serial, string amount = "")
    {
        play.Click("Pin/Field").Type(number).Click("Serial/Field").Type(serial);
        if (amount == "") return play;
        play.Click("Amount/Choice").Seconds(0.3);
        int row = NodeSearch.Find("Amount/Choice")!.Require<Dropdown>().Options.ToList().FindIndex(option => option.Text == amount + "VND");
        return play.Click($"OpenList/{row}");
    }

    [Step("stock-shop", "gives the shop what other features feed it: two ad boxes, of which one must wait so many seconds")]
    public static PlaySession StockShop(this PlaySession play, int wait)
    {
        RewardData contents = ProductMgr.Instance.GetItemByPid("weekly").reward;
        foreach ((string id, int seconds) in ((string, int)[])[(ADBoxConfig.FirstBox, 0), ("shopADGiftBox2", wait)])
            SceneSubsidyMgr.Instance.ADCFGDict[id] = new ADBoxConfig(id, contents, UserData.ServerTime + seconds, 2);
        EventCenter.Invoke(EventNames.OnADBoxFreshed);

        return play.Frames(5);
    }
}
