namespace Tidewarden.Wire;

/// <summary>What is sold, which also says what it is paid with.</summary>
public enum BuyType
{
    Money = 1, Energy = 2, Prop = 5, GuardCardBoxMoney = 6, GuardCardBoxDiamond = 7,
    Diamond = 100, FirstPay = 102, SuperGiftBagDiamond = 103, SuperGiftBagCash = 104, SceneGiftBag = 105, SceneQuickPackage = 106,
    ShopPackage = 107, Subscription = 108, SkinStampBox = 111, Pass = 112, BigPackCash = 113, BigPackMoney = 114, BigPackDiamond = 115,
    RazurLotteryCash = 116, RazurLotteryDiamond = 117, DailyPackageDiamond = 118, DailyPackageMoney = 119, DailyPackageCash = 120,
}

public enum Payment { Coins, Diamonds, RealMoney }

public static class BuyTypes
{
    /// <summary>What it is paid with.</summary>
    public static Payment PaidWith(this BuyType type) => type switch
    {
        BuyType.Diamond or BuyType.FirstPay or BuyType.SuperGiftBagCash or BuyType.SceneGiftBag or BuyType.ShopPackage or BuyType.Subscription
            or BuyType.Pass or BuyType.BigPackCash or BuyType.RazurLotteryCash or BuyType.DailyPackageCash => Payment.RealMoney,
        BuyType.GuardCardBoxMoney or BuyType.BigPackMoney or BuyType.DailyPackageMoney => Payment.Coins,
        BuyType.Money or BuyType.Energy or BuyType.Prop or BuyType.GuardCardBoxDiamond or BuyType.SuperGiftBagDiamond or BuyType.SceneQuickPackage
            or BuyType.SkinStampBox or BuyType.BigPackDiamond or BuyType.RazurLotteryDiamond or BuyType.DailyPackageDiamond => Payment.Diamonds,
    };
}
