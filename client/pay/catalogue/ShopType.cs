namespace Tidewarden.Client;

/// <summary>What is bought. From 100 on it is a package or an offer, of which most are paid with real money.</summary>
public enum ShopType
{
    None, Money, Energy, Prop = 5, GuardCardBoxMoney = 6, GuardCardBoxDiamond = 7,
    Diamond = 100, FirstPay = 102, SuperGiftBagDiamond = 103, SuperGiftBagCash = 104, SceneGiftBag = 105, SceneQuickPackage = 106,
    ShopPackage = 107, Subscription = 108, SkinStampBox = 111, Pass = 112, BigPackCash = 113, BigPackMoney = 114, BigPackDiamond = 115,
    RazurLotteryCash = 116, RazurLotteryDiamond = 117, DailyPackageDiamond = 118, DailyPackageMoney = 119, DailyPackageCash = 120,
    SubscriptionEntrance = 1000,
}

/// <summary>The shelves of the shop.</summary>
public enum ShopGroupType { Other, Money, Energy, GuardCardBox, Prop, Diamond, AdBox, Subscribe, DailyPackage, AchievePackage }

public enum FlagType { None, Hot, BestValue, Super, FirstDouble = 11 }
