namespace Tidewarden.Client;

/// <summary>What play announces with <see cref="EventNames.ActivityStatistic"/>, for the activities that give points for it.</summary>
public static class StatisticNames
{
    public const string WheelAttack = "WheelAttack";
    public const string WheelSteal = "WheelSteal";
    public const string WheelHelp = "WheelHelp";
    public const string WheelDestiny = "WheelDestiny";
    public const string WheelShield = "WheelShield";
    public const string AttackHit = "AttackHit";
    public const string AttackDefend = "AttackDefend";
    public const string StealCashKing = "StealCashKing";
    public const string StealNormal = "StealNormal";
    public const string AttackNoPet = "AttackNoPet";
    public const string AttackShark = "AttackShark";
    public const string AttackElectricEel = "AttackElectricEel";
    public const string StealNoPet = "StealNoPet";
    public const string StealOctopus = "StealOctopus";
    public const string StealGoldFish = "StealGoldFish";
    public const string WheelSeal = "WheelSeal";
    public const string WheelUnseal = "WheelUnseal";
}
