namespace Tidewarden.Client;

/// <summary>The energy as water in a gauge: its level follows the energy, and a spin whips up its waves.</summary>
public sealed class WheelWaterWave : Component
{
    private const float RiseSeconds = 1;

    [Bound] public float minHeight = -0.57f;
    [Bound] public float maxHeight = 0.5f;

    [Bound] private WaterImage _imgWater = null!;
    [Bound] private float _playingSpeed = 1;
    [Bound] private float _idleSpeed = 0.01f;
    [Bound] private float _playingWidth = 0.06f;
    [Bound] private float _idleWidth = 1;
    [Bound] private float _speedPow = 1;

    private readonly Listeners _listeners = new();
    private float _waterHeight;
    private float _waveOffset;
    private Tween? _rise;

    private static int Energy => Math.Clamp(Global.userData.Energy.ValueInt, 0, Math.Max(0, Wheel.Data.MaxEnergy));

    public static float CountWidthRate()
    {
        float half = Wheel.Data.MaxEnergy / 2f;
        return half <= 0 ? 0.7f : 1 - 0.3f * MathF.Abs(Energy - half) / half;
    }

    public void UpdateWaterHeight()
    {
        int energy = Energy;
        int most = Wheel.Data.MaxEnergy;

        // A full gauge keeps a little air, for its waves to be seen.
        double water = energy == most ? energy - 1.5 : energy;
        float level = most <= 0 ? 0 : (float)(water / most);
        _rise?.Stop();
        _rise = Tween.Sequence()
            .Append(_imgWater.FillTo(level, RiseSeconds))
            .Join(Tween.To(_waterHeight, float.Lerp(minHeight, maxHeight, level), RiseSeconds, height => _waterHeight = height))
            .For(this);
    }

    protected override void Awake()
    {
        _listeners.On(EventNames.RefreshWheelPower, UpdateWaterHeight);
        _listeners.On(PropertyUtils.GetPropertyChangeEventName(PropertyNames.Energy), UpdateWaterHeight);
    }

    protected override void Update()
    {
        if (Wheel.Instance is not { } wheel) return;
        float spin = MathF.Pow(wheel.wheelRotate.GetNormalizeSpeed(), _speedPow);
        float rate = CountWidthRate();
        _waveOffset = (_waveOffset + Time.Delta * float.Lerp(_idleSpeed, _playingSpeed, spin)) % 1;
        _imgWater.Material.SetVector("_Move", new Vector4(_waveOffset, _waterHeight, 0, 0));
        _imgWater.Material.SetFloat("_Width", float.Lerp(1 / (_idleWidth * rate), 1 / (_playingWidth * rate), spin));
    }

    protected override void OnDestroy() => _listeners.Clear();
}
