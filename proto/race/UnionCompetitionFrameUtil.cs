using static Tidewarden.Wire.UnionCompetitionFrameConst;

namespace Tidewarden.Wire;

/// <summary>The simulation's arithmetic. It is all in integers, so that every machine gets the same bits.</summary>
public static class UnionCompetitionFrameUtil
{
    private static readonly long[] s_sinValueHolder = [0, HalfSRoot2, FullValueOne, HalfSRoot2, 0, -HalfSRoot2, -FullValueOne, -HalfSRoot2];
    private static readonly long[] s_cosValueHolder = [FullValueOne, HalfSRoot2, 0, -HalfSRoot2, -FullValueOne, -HalfSRoot2, 0, HalfSRoot2];

    /// <summary>Into 0 to 359, from -360 upward.</summary>
    public static int RectifyRotation(int rot) => (rot + 360) % 360;

    /// <summary>Keeps a speed within the limits. If the least is above the most, the least holds.</summary>
    public static long RectifySpeed(long speed, RaceSpeeds speeds) => Math.Max(speeds.SpeedMin, Math.Min(speeds.SpeedMax, speed));

    /// <summary>Which of the eight headings, from 0 along +x.</summary>
    public static int HeadingOf(int angle) => RectifyRotation(angle % 360) / 45;

    public static long SimulateSin(int angle) => s_sinValueHolder[HeadingOf(angle)];

    public static long SimulateCos(int angle) => s_cosValueHolder[HeadingOf(angle)];

    /// <summary>A length in a direction, each part cut towards zero.</summary>
    public static (long X, long Y) Along(int angle, long length) =>
        (length * SimulateCos(angle) / TrigonometricDividend, length * SimulateSin(angle) / TrigonometricDividend);
}

public readonly record struct LongPoint(long x, long y);

/// <summary>Its edges are inside.</summary>
public readonly record struct LongRect(long xStart, long yStart, long xEnd, long yEnd)
{
    public bool Contains(long x, long y) => x >= xStart && x <= xEnd && y >= yStart && y <= yEnd;
}
