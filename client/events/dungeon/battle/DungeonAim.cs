namespace Tidewarden.Client;

/// <summary>How the cannon's needle swings, and what a release is worth. The zone goes from 0 to 1.</summary>
public static class DungeonAim
{
    public const int MinNormalDamage = 50, MaxNormalDamage = 80, MinPerfectDamage = 95, MaxPerfectDamage = 100;

    private const double LinearAddTime = 0.55, LinearSubTime = 0.15, Period = LinearAddTime + LinearSubTime, PeakValue = 2;

    /// <summary>With the exponent 1.3 the needle gains speed on its way up, and ends a little short of the top.</summary>
    private const double RiseFactor = 4.098215, RisePower = 1.3;
    private const double MaxPerfectDamageValue = 0.884, PerfectAngleZone = 0.037;

    // The rounding of decimals must not cost a point.
    private const double Tolerance = 1e-4;
    private const float PerfectL = 0.847f, PerfectH = 0.921f, MissL = 0.966f;

    /// <summary>Where the needle is that many seconds after the press, from -1 to 1.</summary>
    public static float Curve(double seconds)
    {
        double time = seconds % Period;
        return (float)(time < LinearAddTime - Tolerance
            ? RiseFactor * Math.Pow(time, RisePower) - 1
            : 1 - PeakValue / LinearSubTime * (time - LinearAddTime));
    }

    public static float Zone(double seconds) => (Curve(seconds) + 1) * 0.5f;

    public static bool IsPerfect(float zone) => zone is > PerfectL and < PerfectH;

    public static bool IsMiss(float zone) => zone >= MissL;

    /// <summary>A shot's damage, before weakness and rage multiply it.</summary>
    public static int Damage(float zone)
    {
        if (IsMiss(zone)) return 0;
        double damage = IsPerfect(zone)
            ? (1 - Math.Abs(MaxPerfectDamageValue - zone) / PerfectAngleZone) * (MaxPerfectDamage - MinPerfectDamage) + MinPerfectDamage
            : zone * (double)(MaxNormalDamage - MinNormalDamage) + MinNormalDamage;
        return (int)Math.Floor(Tolerance + damage);
    }
}
