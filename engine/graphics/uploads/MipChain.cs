using System.Runtime.InteropServices;
using SkiaSharp;

namespace Tidewarden.Engine;

/// <summary>
/// A decoded picture followed by its halves down to one pixel, as OpenGL takes them. Any thread may make one. Left to the driver, the
/// halving of a large atlas stalls a frame for a fifth of a second; and outside the collected heap its memory goes back at once.
/// </summary>
internal sealed unsafe class MipChain : IDisposable
{
    private uint* _pixels;

    private MipChain(int width, int height)
    {
        (Width, Height) = (width, height);
        Levels = LevelsOf(width, height);
        int count = Enumerable.Range(0, Levels).Sum(level => Side(width, level) * Side(height, level));
        _pixels = (uint*)NativeMemory.Alloc((nuint)count, sizeof(uint));
    }

    ~MipChain() => Dispose();

    public int Width { get; }

    public int Height { get; }

    public int Levels { get; }

    public static int LevelsOf(int width, int height) => BitOperations.Log2((uint)Math.Max(width, height)) + 1;

    /// <summary>Null for what is no whole picture.</summary>
    public static MipChain? Decode(byte[] file)
    {
        using SKCodec? codec = Pixels.OpenCodec(file);
        if (codec is null) return null;
        (int width, int height) = (codec.Info.Width, codec.Info.Height);
        var chain = new MipChain(width, height);
        if (codec.GetPixels(Pixels.InfoOf(width, height), (nint)chain._pixels) != SKCodecResult.Success)
        {
            chain.Dispose();
            return null;
        }

        uint* larger = chain._pixels;
        for (int level = 0; level < chain.Levels - 1; level++)
            larger = Halve(larger, Side(width, level), Side(height, level));
        return chain;
    }

    /// <summary>The largest first. RGBA multiplied by alpha, for as long as the chain is not disposed.</summary>
    public (nint Pixels, int Width, int Height)[] Pictures()
    {
        var pictures = new (nint, int, int)[Levels];
        uint* pixels = _pixels;
        for (int level = 0; level < Levels; level++)
        {
            pictures[level] = ((nint)pixels, Side(Width, level), Side(Height, level));
            pixels += Side(Width, level) * Side(Height, level);
        }

        return pictures;
    }

    public void Dispose()
    {
        NativeMemory.Free(_pixels);
        _pixels = null;
        GC.SuppressFinalize(this);
    }

    private static int Side(int full, int level) => Math.Max(1, full >> level);

    /// <summary>Writes the half-sized picture right behind this one, and returns where it begins.</summary>
    private static uint* Halve(uint* source, int width, int height)
    {
        const uint EveryOtherByte = 0x00FF00FF, Rounding = 0x00020002;
        (int halfWidth, int halfHeight) = (Side(width, 1), Side(height, 1));
        int right = width > 1 ? 1 : 0;
        int below = height > 1 ? width : 0;
        uint* half = source + width * height, target = half;
        for (int y = 0; y < halfHeight; y++)
        {
            uint* at = source + 2 * y * width;
            for (int x = 0; x < halfWidth; x++, at += 2)
            {
                uint a = at[0];
                uint b = at[right];
                uint c = at[below];
                uint d = at[below + right];
                *target++ = Mean(a, b, c, d) | Mean(a >> 8, b >> 8, c >> 8, d >> 8) << 8;
            }
        }

        return half;

        static uint Mean(uint a, uint b, uint c, uint d) =>
            ((a & EveryOtherByte) + (b & EveryOtherByte) + (c & EveryOtherByte) + (d & EveryOtherByte) + Rounding) >> 2 & EveryOtherByte;
    }
}
