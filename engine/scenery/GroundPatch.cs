namespace Tidewarden.Engine;

/// <summary>
/// A rectangle of a <see cref="GroundMap"/>, four bytes a pixel: how far the shore is, how much sun arrives, how much sky, and one
/// unused. Patches are laid over each other by taking the least of each.
/// </summary>
[Asset(".ground")]
public sealed record GroundPatch(int Left, int Top, int Width, int Height, byte[] Pixels)
{
    /// <summary>The whole map has this many pixels each way, columns along x and rows along z.</summary>
    public const int MapPixels = 880;

    /// <summary>It covers a square of this many units around its node.</summary>
    public const float MapUnits = 44;

    /// <summary>The distance from the shore that the byte 255 stands for.</summary>
    public const float OpenWater = 8;

    private const int Header = 8, Planes = 3;

    public static GroundPatch Read(AssetFile file)
    {
        byte[] bytes = file.Bytes;
        if (bytes.Length < Header) throw new InvalidDataException("The patch of ground ends within its header.");
        int Number(int index) => BitConverter.ToUInt16(bytes, index * 2);
        int left = Number(0), top = Number(1), width = Number(2), height = Number(3), count = width * height;
        if (left + width > MapPixels || top + height > MapPixels || bytes.Length != Header + count * Planes)
            throw new InvalidDataException("The patch of ground is damaged.");

        var pixels = new byte[count * 4];
        Array.Fill(pixels, byte.MaxValue);
        for (int plane = 0; plane < Planes; plane++)
        {
            ReadOnlySpan<byte> values = bytes.AsSpan(Header + plane * count, count);
            for (int i = 0; i < values.Length; i++) pixels[i * 4 + plane] = values[i];
        }

        return new GroundPatch(left, top, width, height, pixels);
    }

    /// <summary>Plane after plane, which an archive packs far better than pixel after pixel.</summary>
    public byte[] Write()
    {
        int count = Width * Height;
        var bytes = new byte[Header + count * Planes];
        foreach ((int index, int number) in new[] { Left, Top, Width, Height }.Index())
            BitConverter.TryWriteBytes(bytes.AsSpan(index * 2), (ushort)number);
        for (int plane = 0; plane < Planes; plane++)
            for (int i = 0; i < count; i++)
                bytes[Header + plane * count + i] = Pixels[i * 4 + plane];
        return bytes;
    }

    /// <summary>Lays it over the pixels of a whole map.</summary>
    public void Darken(Span<byte> map)
    {
        for (int row = 0; row < Height; row++)
        {
            ReadOnlySpan<byte> from = Pixels.AsSpan(row * Width * 4, Width * 4);
            Span<byte> to = map.Slice(((Top + row) * MapPixels + Left) * 4, Width * 4);
            int i = 0;
            for (; i + Vector<byte>.Count <= to.Length; i += Vector<byte>.Count)
                Vector.Min(new Vector<byte>(from[i..]), new Vector<byte>(to[i..])).CopyTo(to[i..]);
            for (; i < to.Length; i++) to[i] = Math.Min(to[i], from[i]);
        }
    }
}
