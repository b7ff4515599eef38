using System.Runtime.InteropServices;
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
        using SKBitmap plain = Shrunk(Rasteriser.Framing(view, (low + high) / 2, width, Size * Samples, withColors: true).Draw(lit));
        using SKImage image = SKImage.FromBitmap(plain);
        using SKImageFilter? filter = Halo is { } halo ? SKImageFilter.CreateDropShadow(0, 0, Size * 0.025f, Size * 0.025f, halo) : null;
        using var paint = new SKPaint { ImageFilter = filter };
        return Raster.Png(Size, Size, canvas => canvas.DrawImage(image, 0, 0, SKSamplingOptions.Default, paint));
    }

    /// <summary>Red, green, blue and alpha from 0 to 1 as the four bytes of a pixel.</summary>
    private static uint Pixel(Vector4 color)
    {
        Vector4 bytes = Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)bytes.X | (uint)bytes.Y << 8 | (uint)bytes.Z << 16 | (uint)bytes.W << 24;
    }

    private SKBitmap Shrunk(Rasteriser raster)
    {
        var bitmap = new SKBitmap(new SKImageInfo(Size, Size, SKColorType.Rgba8888, SKAlphaType.Premul));
        Span<uint> pixels = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        for (int pixel = 0; pixel < pixels.Length; pixel++)
        {
            Vector4 sum = default;
            int first = (pixel / Size * raster.Size + pixel % Size) * Samples;
            for (int row = 0; row < Samples; row++)
                for (int sample = first + row * raster.Size, end = sample + Samples; sample < end; sample++)
                    if (raster.Depths[sample] != Rasteriser.Empty) sum += new Vector4(Vector3.MinNative(raster.Colors[sample], Vector3.One), 1);
            pixels[pixel] = Pixel(sum / (Samples * Samples));
        }

        return bitmap;
    }
}
