namespace Tidewarden.Engine;

/// <summary>A picture with its smaller copies, a strip of rows at a time.</summary>
internal sealed class TextureUpload : Upload
{
    private const int PixelsPerStrip = 32 * 1024;

    private readonly int _width, _height;
    private MipChain? _chain;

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

    /// <summary>Once it is done.</summary>
    public uint Id { get; private set; }

    /// <summary>Once it is done: whether the picture could not be decoded.</summary>
    public bool Failed => _chain is null;

    protected override IEnumerator Steps()
    {
        using MipChain? chain = _chain;
        MakeRoom();
        if (chain is null) yield break;
        foreach ((int level, (nint pixels, int width, int height)) in chain.Pictures().Index())
        {
            int strip = Math.Max(1, PixelsPerStrip / width);
            for (int top = 0; top < height; top += strip)
            {
                yield return null;
                Gl.WriteRows(Id, level, top, width, Math.Min(strip, height - top), pixels + top * width * sizeof(uint));
            }
        }
    }

    protected override void Free() => GpuLeftovers.AddTexture(Id);

    private void MakeRoom()
    {
        if (Id == 0) Id = Gl.CreateTexture(_width, _height, MipChain.LevelsOf(_width, _height));
    }
}
