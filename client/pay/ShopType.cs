namespace Tidewarden.Client;

/// <summary>What is bought.</summary>
public enum ShopType { None, Money, Energy, Prop = 5, GuardCardBoxMoney = 6, GuardCardBoxDiamond = 7 }

/// <summary>The shelves of the shop.</summary>
public enum ShopGroupType { Other, Money, Energy, GuardCardBox, Prop, Diamond, AdBox, Subscribe, DailyPackage, AchievePackage }
