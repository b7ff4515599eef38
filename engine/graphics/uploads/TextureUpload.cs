namespace Tidewarden.Engine;

/// <summary>A picture with its smaller copies, a strip of rows at a time.</summary>
internal sealed class TextureUpload : Upload
{
    private const int PixelsPerStrip = 32 * 1024;

    /// <summary>The small copy has a quarter of the width and height. A picture of fewer pixels has none.</summary>
    private const int LevelOfCopy = 2, FewestPixels = 128 * 128;

    private readonly int _width, _height;
    private MipChain? _chain;
    private uint _smallCopy;

    public TextureUpload(int width, int height, Func<MipChain?> decode)
    {
        (_width, _height) = (width, height);

        // Making room can take as long as decoding, so they go side by side.
        Uploader.Add(() =>
        {
            MakeRoom();
            return false;
        });
        Begin(() => _chain = decode());
    }

    /// <summary>OpenGL's name for the texture, which is complete once the upload is done.</summary>
    public uint Id { get; private set; }

    /// <summary>Whether it is of half the texture's size.</summary>
    public bool IsHalf { get; init; }

    /// <summary>Once it is done: whether the picture could not be decoded.</summary>
    public bool Failed => _chain is null;

    /// <summary>Once it is done, on the window's thread: keeps the small copy alone. False where there is none.</summary>
    public bool Shrink()
    {
        if (_smallCopy == 0) return false;
        GpuLeftovers.AddTexture(Id);
        Id = _smallCopy;
        _smallCopy = 0;
        return true;
    }

    protected override IEnumerator Steps()
    {
        using MipChain? chain = _chain;
        MakeRoom();
        if (chain is null) yield break;
        (nint, int, int)[] pictures = chain.Pictures();
        foreach (object? step in Write(Id, pictures)) yield return step;
        if (_width * _height < FewestPixels) yield break;
        (_, int smallWidth, int smallHeight) = pictures[LevelOfCopy];
        _smallCopy = Gl.CreateTexture(smallWidth, smallHeight, pictures.Length - LevelOfCopy);
        foreach (object? step in Write(_smallCopy, pictures[LevelOfCopy..])) yield return step;
    }

    protected override void Free()
    {
        GpuLeftovers.AddTexture(Id);
        GpuLeftovers.AddTexture(_smallCopy);
    }

    private static IEnumerable<object?> Write(uint texture, (nint Pixels, int Width, int Height)[] pictures)
    {
        foreach ((int level, (nint pixels, int width, int height)) in pictures.Index())
        {
            int strip = Math.Max(1, PixelsPerStrip / width);
            for (int top = 0; top < height; top += strip)
            {
                yield return null;
                Gl.WriteRows(texture, level, top, width, Math.Min(strip, height - top), pixels + top * width * sizeof(uint));
            }
        }
    }

    private void MakeRoom()
    {
        if (Id == 0) Id = Gl.CreateTexture(_width, _height, MipChain.LevelsOf(_width, _height));
    }
}
