namespace Tidewarden.Client;

/// <summary>The deeds in the table of points. All but Destiny, the jackpot, are named like their events in <see cref="StatisticNames"/>.</summary>
public enum WheelEventScoreID
{
    None = 0, AttackHit = 1, AttackDefend = 2, StealCashKing = 3, StealNormal = 4, WheelHelp = 5, WheelAttack = 6, WheelSteal = 7, Destiny = 8,
    AttackNoPet = 10, AttackShark = 11, AttackElectricEel = 12, StealNoPet = 13, StealOctopus = 14, StealGoldFish = 15, WheelSeal = 16,
    WheelUnseal = 17,
}
