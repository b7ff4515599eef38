namespace Tidewarden.Client;

/// <summary>Where in the game something happened: the top level.</summary>
public enum ReportPrimaryModuleID
{
    none = 0,
    action = 1,
    bigMap = 2,
    build = 3,
    mineShell = 4,
    pet = 5,
    pay = 6,
    dungeon = 7,
    family = 10,
    play = 12,
    funPropCard = 13,
    friend = 15,
    msgCenter = 16,
    guide = 19,
    collpaseProtect = 25,
    chat = 26,
    thrirdPay = 27,
    fastPay = 28,
    Notification = 35,
}
