namespace Tidewarden.Client;

/// <summary>Gives the sea the colour of the hour at which it is made, and a slow current.</summary>
public sealed class SeaAni : Component
{
    private Material _mat = null!;
    private double _madeAt;

    /// <summary>The current's speed, and the length after which the water repeats.</summary>
    [Bound] public Vector2 scroll { get; set; } = new(0, 1);

    /// <summary>By day.</summary>
    [Bound] public Color baitian { get; set; } = Color.White;

    /// <summary>At dusk.</summary>
    [Bound] public Color huanghun { get; set; } = Color.White;

    /// <summary>By night.</summary>
    [Bound] public Color wanshang { get; set; } = Color.White;

    public void SetSeaColor_ByTime() => _mat.SetColor(Sea.Lightness, Clock.LocalNow.Hour switch
    {
        >= 6 and <= 16 => baitian,
        >= 17 and <= 20 => huanghun,
        _ => wanshang,
    });

    protected override void Awake()
    {
        _mat = Node.Require<MeshRenderer>().SharedMaterial;
        _madeAt = Time.ExactNow;
        SetSeaColor_ByTime();
    }

    protected override void Update() =>
        _mat.SetVector(Sea.WaveOffset, new Vector4(0, (float)Math.IEEERemainder((Time.ExactNow - _madeAt) * scroll.X, scroll.Y), 0, 0));
}
