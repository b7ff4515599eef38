namespace Tidewarden.Client;

/// <summary>Blends all that the camera beside it has drawn towards the colour of deep water.</summary>
public sealed class UnderwaterBlendEffect : Component
{
    /// <summary>A white picture whose alpha says how strong the blend is at each place. Without one the view stays as it is.</summary>
    [Bound] public Sprite? underwaterShader;

    [Bound] public Color blendColor = new(0.086f, 0.216f, 0.714f, 1);

    private CameraVeil? _veil;

    protected override void Start()
    {
        if (underwaterShader is null) return;
        _veil = Node.Add<CameraVeil>(veil =>
        {
            veil.Sprite = underwaterShader;
            veil.Color = blendColor;
        });
    }

    protected override void LateUpdate() => _veil?.Color = blendColor;

    protected override void OnEnable() => _veil?.Enabled = true;

    protected override void OnDisable() => _veil?.Enabled = false;
}
