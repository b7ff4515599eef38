namespace Tidewarden.Engine;

/// <summary>A picture with its smaller copies, a strip of rows at a time.</summary>
internal sealed class TextureUpload : Upload
{
    private const int PixelsPerStrip = 32 * 1024;

    private MipChain? _chain;

    public TextureUpload(Func<MipChain?> decode) => Begin(() => _chain = decode());

    /// <summary>Once it is done; 0 for a picture that is damaged.</summary>
    public uint Id { get; private set; }

    protected override IEnumerator Steps()
    {
        using MipChain? chain = _chain;
        if (chain is null) yield break;
        Id = Gl.CreateTexture(chain.Width, chain.Height, chain.Levels);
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
}
