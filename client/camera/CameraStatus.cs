namespace Tidewarden.Client;

/// <summary>The views of the game camera.</summary>
public enum CameraStatus
{
    None = 0,
    Disable = 1,
    Main = 2,
    Build = 3,
    BrokeProtect = 4,
    FinishIslandShare = 5,
    FindNewIsland = 6,
    NoviceIslandAppear = 7,
    Wheel = 8,
    WheelUpgrade = 9,
    Seal = 10,
    Seabed = 11,
    Skin = 12,
    AttackPrepare = 13,
    AttackTarget = 14,
    StealPrepare = 15,
    StealTarget = 16,
    Help = 17,
    SavingPot = 18,
    CheckIsland = 19,
}
