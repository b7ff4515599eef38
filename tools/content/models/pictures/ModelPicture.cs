using SkiaSharp;

namespace Tidewarden.Content;

/// <summary>A square picture of a lit model on a clear ground, for the interface.</summary>
/// <param name="Size">Its width in pixels.</param>
internal sealed record ModelPicture(int Size, Vector3 ToViewer)
{
    /// <summary>The picture shows at least so many units, so that a small thing stays small.</summary>
    public float Least { get; init; }

    /// <summary>Each pixel is the mean of this many samples, squared.</summary>
    public int Samples { get; init; } = 3;

    /// <summary>A halo in this colour around the model, with room for it.</summary>
    public SKColor? Halo { get; init; }

    public byte[] Png(Shape lit)
    {
        Matrix4x4 view = Rasteriser.ViewFrom(ToViewer);
        (Vector3 low, Vector3 high) = lit.Bounds(view);
        float width = Math.Max(Math.Max(high.X - low.X, high.Y - low.Y) * (Halo is null ? 1.03f : 1.16f), Least);
        using SKBitmap plain = Rasteriser.Framing(view, (low + high) / 2, width, Size * Samples, withColors: true).Draw(lit).Shrunk(Samples);
        using SKImage image = SKImage.FromBitmap(plain);
        using SKImageFilter? filter = Halo is { } halo ? SKImageFilter.CreateDropShadow(0, 0, Size * 0.025f, Size * 0.025f, halo) : null;
        using var paint = new SKPaint { ImageFilter = filter };
        return Raster.Png(Size, Size, canvas => canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint));
    }
}
