namespace Tidewarden.Client;

/// <summary>Where in the game something happened: the third level.</summary>
public enum ReportTernaryModuleID
{
    none = 0,
    buy_bigItem_diamond = 1,
    firstPay = 2,
    AutoTrigger = 3,
    Dungeon = 4,
    Slingshot = 5,
    sceneGiftBag = 6,
    secondpay = 7,
    thirdpay = 8,
    multiPay = 9,
    MainUI = 10,
    BuildUI = 11,
    Menu = 12,
    Shop = 13,
    WheelEvent = 14,
    AdditionalGiftBag = 15,
    FriendHelp = 16,
    BigPack = 17,
    Pass = 19,
}
