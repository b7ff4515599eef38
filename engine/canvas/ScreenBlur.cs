namespace Tidewarden.Engine;

/// <summary>Shows, blurred and still, what lay under it when it was first drawn after being switched on. Let it fill the screen.</summary>
public sealed class ScreenBlur : Graphic
{
    private const int Shrink = 4;

    private Texture? _blurred;

    /// <summary>In points.</summary>
    [Bound] public float Radius { get; set; } = 12;

    protected override void OnPaint()
    {
        if (_blurred is not null || Screen.Read()?.Blurred(Shrink, Radius * Screen.PixelsPerPoint / Shrink / 2) is not { } pixels) return;
        _blurred = Texture.FromPixels(pixels.Width, pixels.Height, pixels.Bytes);
        MarkChanged();
    }

    protected override void Build(QuadMesh mesh)
    {
        if (_blurred is not null) mesh.Add(Rect.Area, new Sprite(_blurred), Color.White);
    }

    protected override void OnDisable()
    {
        _blurred?.Dispose();
        _blurred = null;
    }
}
