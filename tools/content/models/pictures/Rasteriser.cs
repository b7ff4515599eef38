using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tidewarden.Content;

/// <summary>Draws triangles without a graphics card: for each pixel the nearest depth and, if wanted, its colour.</summary>
internal sealed class Rasteriser
{
    /// <summary>The depth of a pixel that nothing covers.</summary>
    public const float Empty = float.MaxValue;

    private readonly Matrix4x4 _toPixels;

    /// <param name="toPixels">Takes a point to column, row and depth.</param>
    public Rasteriser(int size, Matrix4x4 toPixels, bool withColors = false)
    {
        Size = size;
        _toPixels = toPixels;
        Depths = new float[size * size];
        Colors = withColors ? new Vector3[size * size] : [];
        Array.Fill(Depths, Empty);
    }

    public int Size { get; }
    public float[] Depths { get; }
    public Vector3[] Colors { get; }

    /// <summary>Takes a point to right, up and away, as somebody sees it who looks from a direction.</summary>
    public static Matrix4x4 ViewFrom(Vector3 toViewer) => Matrix4x4.CreateLookToLeftHanded(Vector3.Zero, -toViewer, Vector3.UnitY);

    /// <summary>A raster on a square of a view, with its first row at the top.</summary>
    public static Rasteriser Framing(Matrix4x4 view, Vector3 middle, float width, int size, bool withColors = false) => new(
        size,
        view * Matrix4x4.CreateTranslation(-middle.X, -middle.Y, 0) * Matrix4x4.CreateScale(size / width, -size / width, 1)
        * Matrix4x4.CreateTranslation(size / 2f, size / 2f, 0),
        withColors);

    public Vector3 ToPixels(Vector3 point) => Vector3.Transform(point, _toPixels);

    public float DepthAt(int column, int row) => (uint)column < Size && (uint)row < Size ? Depths[row * Size + column] : Empty;

    public Rasteriser Draw(Shape shape)
    {
        for (int i = 0; i < shape.Corners.Count; i += 3)
            Draw(shape.Corners[i], shape.Corners[i + 1], shape.Corners[i + 2]);
        return this;
    }

    /// <summary>Empties the pixels in which another raster of the same frame has something nearer.</summary>
    public void HideBehind(Rasteriser other)
    {
        for (int pixel = 0; pixel < Depths.Length; pixel++)
            if (other.Depths[pixel] < Depths[pixel]) Depths[pixel] = Empty;
    }

    /// <summary>A picture on a clear ground, each pixel of which is the mean of so many of these, squared.</summary>
    public SKBitmap Shrunk(int samples)
    {
        int size = Size / samples;
        var bitmap = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        Span<uint> pixels = MemoryMarshal.Cast<byte, uint>(bitmap.GetPixelSpan());
        for (int pixel = 0; pixel < pixels.Length; pixel++)
        {
            Vector4 sum = default;
            int first = (pixel / size * Size + pixel % size) * samples;
            for (int row = 0; row < samples; row++)
                for (int sample = first + row * Size, end = sample + samples; sample < end; sample++)
                    if (Depths[sample] != Empty) sum += new Vector4(Vector3.MinNative(Colors[sample], Vector3.One), 1);
            pixels[pixel] = Pixel(sum / (samples * samples));
        }

        return bitmap;
    }

    /// <summary>Red, green, blue and alpha from 0 to 1 as the four bytes of a pixel.</summary>
    private static uint Pixel(Vector4 color)
    {
        Vector4 bytes = Vector4.Clamp(color, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)bytes.X | (uint)bytes.Y << 8 | (uint)bytes.Z << 16 | (uint)bytes.W << 24;
    }

    private void Draw(in Corner first, in Corner second, in Corner third)
    {
        Vector3 a = ToPixels(first.Position), b = ToPixels(second.Position), c = ToPixels(third.Position), ab = b - a, ac = c - a;
        float area = ab.X * ac.Y - ac.X * ab.Y;
        if (Math.Abs(area) < 1e-7f) return;

        Vector3 low = Vector3.Min(a, Vector3.Min(b, c)), high = Vector3.Max(a, Vector3.Max(b, c));
        int left = Math.Max(0, (int)MathF.Ceiling(low.X - 0.5f)), right = Math.Min(Size - 1, (int)MathF.Floor(high.X - 0.5f));
        int top = Math.Max(0, (int)MathF.Ceiling(low.Y - 0.5f)), bottom = Math.Min(Size - 1, (int)MathF.Floor(high.Y - 0.5f));
        Vector2 perColumn = new Vector2(ac.Y, -ab.Y) / area, perRow = new Vector2(-ac.X, ab.X) / area;
        for (int row = top; row <= bottom; row++)
        {
            Vector2 within = perColumn * (left + 0.5f - a.X) + perRow * (row + 0.5f - a.Y);
            for (int pixel = row * Size + left; pixel <= row * Size + right; pixel++, within += perColumn)
            {
                if (within.X < -1e-4f || within.Y < -1e-4f || within.X + within.Y > 1.0001f) continue;
                float depth = a.Z + ab.Z * within.X + ac.Z * within.Y;
                if (depth >= Depths[pixel]) continue;
                Depths[pixel] = depth;
                if (Colors.Length > 0)
                    Colors[pixel] = first.Color + (second.Color - first.Color) * within.X + (third.Color - first.Color) * within.Y;
            }
        }
    }
}
