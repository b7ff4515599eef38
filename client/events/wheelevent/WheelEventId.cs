namespace Tidewarden.Client;

/// <summary>The kinds of the wheel challenge. The first ones and that for beginners count sectors; the others go by a table of points.</summary>
public static class WheelEventId
{
    public const int STEAL = 1, ATTACK_ANY = 4, SCORE = 5, ATTACK_DESTINY = 6, STEAL_DESTINY = 7, ATTACK_PET = 8, STEAL_PET = 9, WHEEL_SEAL = 10;
    public const int NEWBIE_ATTACK = 101;

    public static bool IsScoreType(int eventId) => eventId is >= SCORE and <= WHEEL_SEAL;

    /// <summary>Whose icon stands for the points; empty for a kind without one.</summary>
    public static string MapEventIdToWheelItemType(int eventId) => eventId switch
    {
        STEAL => WheelItemType.Steal,
        ATTACK_ANY or NEWBIE_ATTACK => WheelItemType.Attack,
        WHEEL_SEAL => WheelItemType.Seal,
        _ => "",
    };
}
