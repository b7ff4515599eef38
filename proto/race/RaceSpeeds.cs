using pb;
using static Tidewarden.Wire.UnionCompetitionFrameConst;

namespace Tidewarden.Wire;

/// <summary>The five settings that a race is sailed with. The server chooses them and tells each client who enters.</summary>
public sealed record RaceSpeeds(long SpeedUpUnit, long SpeedDownUnit, long SpeedMax, long SpeedMin, long CollideSpeedDown)
{
    public static readonly RaceSpeeds Default =
        new(DefaultSpeedUpUnit, DefaultSpeedDownUnit, DefaultSpeedMax, DefaultSpeedMin, DefaultCollideSpeedDown);

    public bool IsValid => SpeedUpUnit >= 1 && SpeedDownUnit <= 0 && SpeedMax >= 1 && SpeedMin >= 0 && CollideSpeedDown <= 0;

    public static RaceSpeeds From(UnionCompetitionClientRuntimeConfig config) =>
        new(config.SpeedUpUnit, config.SpeedDownUnit, config.SpeedMax, config.SpeedMin, config.SpeedDownOnCollide);

    public UnionCompetitionClientRuntimeConfig ToMessage() => new()
    {
        SpeedUpUnit = SpeedUpUnit,
        SpeedDownUnit = SpeedDownUnit,
        SpeedMax = SpeedMax,
        SpeedMin = SpeedMin,
        SpeedDownOnCollide = CollideSpeedDown,
    };
}
