namespace Tidewarden.Client;

/// <summary>What is bought.</summary>
public enum ShopType { None, Money, Energy }

/// <summary>The shelves of the shop.</summary>
public enum ShopGroupType { Other, Money, Energy, GuardCardBox, Prop, Diamond, AdBox, Subscribe, DailyPackage, AchievePackage }
