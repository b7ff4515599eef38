namespace Tidewarden.Wire;

/// <summary>
/// The race's measures. Lengths are fixed point, 2^20 steps a map unit; speeds are steps a millisecond; directions are whole degrees,
/// from +x towards +y.
/// </summary>
public static class UnionCompetitionFrameConst
{
    public const int MaxTeamCount = 8;
    public const long FrameRate = 15;

    /// <summary>Milliseconds.</summary>
    public const long FrameTime = 66;

    public const long PathWidth = 16;

    /// <summary>A ship is drawn moving for so long after its last frame.</summary>
    public const long SimulateMaxMilliSecond = 2000;

    /// <summary>A ship is drawn at most so many frames ahead.</summary>
    public const long SimulateFrameRectifyTolerance = 15;

    public const float PosRationX = 0.7692307829856873f;
    public const float PosRationY = PosRationX;

    /// <summary>Steps to a unit of the scene.</summary>
    public const double PosDevidendX = 1363148.75;
    public const double PosDevidendY = PosDevidendX;

    /// <summary>The map's table has its points in thousandths of a unit.</summary>
    public const long MapPointAmplifyValue = 1000;

    public const int ValueAmplifyBitLength = 20;
    public const long ValueAmplifyFactor = 1L << ValueAmplifyBitLength;

    public const long FullValueOne = 100_000_000_000;
    public const long HalfSRoot2 = 70_710_678_119;
    public const long TrigonometricDividend = FullValueOne;

    /// <summary>From one start place to the next.</summary>
    public const long LayoutUnit = 1677721;

    /// <summary>From a ship's position to its bow, which is what meets the shore.</summary>
    public const long ShipAddition = 1363148;

    public const long SpeedUnit = 4194;
    public const long SpeedDividend = 1;
    public const long InitSpeed = 4194;
    public const long DefaultSpeedUpUnit = 209;
    public const long DefaultSpeedDownUnit = -209;
    public const long DefaultSpeedMax = 10065;
    public const long DefaultSpeedMin = 2516;
    public const long DefaultCollideSpeedDown = -838;
    public const long MemberInsufficientSpeed = 0;
    public const long ReachFinishLineSpeedDownFrame = 28;

    public const int TurnLeftRotationUnit = 45;
    public const int TurnRightRotationUnit = -45;
    public const int TurnBackwardRotationAddition = 180;

    /// <summary>The client's five settings, as the last race server gave them. A server in the same process keeps its own.</summary>
    public static RaceSpeeds Speeds { get; set; } = RaceSpeeds.Default;

    public static long SpeedUpUnit => Speeds.SpeedUpUnit;
    public static long SpeedDownUnit => Speeds.SpeedDownUnit;
    public static long SpeedMax => Speeds.SpeedMax;
    public static long SpeedMin => Speeds.SpeedMin;
    public static long CollideSpeedDown => Speeds.CollideSpeedDown;

    public static void RestoreSpeedConfig() => Speeds = RaceSpeeds.Default;
}
