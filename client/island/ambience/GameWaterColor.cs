namespace Tidewarden.Client;

/// <summary>Lets the light on the sea follow the device's clock, between its values at midnight and at noon.</summary>
public sealed class GameWaterColor : Component
{
    private const int MinutesADay = 1440;

    private Material? _mat;

    [Bound] public float NoonSpec { get; set; } = 1;

    [Bound] public float MidnightSpec { get; set; }

    [Bound] public Vector2 MidnightOffset { get; set; }

    [Bound] public Vector2 NoonOffset { get; set; }

    /// <summary>Takes <see cref="SetPercent"/> in place of the clock.</summary>
    [Bound] public bool OpenTest { get; set; }

    /// <summary>0 is midnight, 1 noon.</summary>
    [Bound] public float SetPercent { get; set; }

    public static float NoonShare(DateTime time)
    {
        float day = (float)(time.Hour * 60 + time.Minute) / MinutesADay;
        return 2 * Math.Min(day, 1 - day);
    }

    public void SetMinute()
    {
        float noon = OpenTest ? SetPercent : NoonShare(Clock.LocalNow);
        _mat?.SetFloat(Sea.GlintLevel, float.Lerp(MidnightSpec, NoonSpec, noon));
        _mat?.SetVector(Sea.SheenOffset, new Vector4(Vector2.Lerp(MidnightOffset, NoonOffset, noon), 0, 0));
    }

    protected override void Awake() => _mat = Node.GetBelow<MeshRenderer>()?.SharedMaterial;

    protected override void Update() => SetMinute();
}
