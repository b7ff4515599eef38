namespace Tidewarden.Client;

/// <summary>Blurs what the image beside it shows. For a picture with a texture of its own, such as a photograph or a camera's.</summary>
public sealed class GaussFuzzyTexture : Component
{
    /// <summary>In pixels of a picture that is <see cref="_textureSize"/> wide.</summary>
    [Bound] private int _blurRadius = 5;
    [Bound] private int _textureSize = 128;

    private Pixels? _sharp;
    private Texture? _blurred;

    public float SetRidius
    {
        get => _blurRadius;
        set
        {
            _blurRadius = (int)value;
            Blur();
        }
    }

    protected override void Start() => Blur();

    protected override void OnDestroy() => _blurred?.Dispose();

    private void Blur()
    {
        var image = Node.Require<Image>();
        if (image.Sprite?.Texture != _blurred) _sharp = image.Sprite?.Texture.ReadPixels();
        if (_sharp is null) return;

        int shrink = Math.Max(1, _sharp.Width / _textureSize);
        // The weights have all but died away at the radius: it is three deviations.
        float deviation = _blurRadius / 3f * _sharp.Width / shrink / _textureSize;
        Pixels pixels = _blurRadius > 0 ? _sharp.Blurred(shrink, deviation) : _sharp;
        _blurred?.Dispose();
        _blurred = Texture.FromPixels(pixels.Width, pixels.Height, pixels.Bytes);
        image.Sprite = new Sprite(_blurred);
    }
}
