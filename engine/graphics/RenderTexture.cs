using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>A picture that a camera draws into.</summary>
public sealed class RenderTexture(int width, int height) : Texture(width, height)
{
    private uint _framebuffer;

    ~RenderTexture() => GpuLeftovers.AddFramebuffer(_framebuffer);

    /// <summary>A camera has drawn into it.</summary>
    internal bool IsDrawn { get; set; }

    internal override bool IsUpsideDown => true;

    internal uint Framebuffer => Id == 0 ? 0 : _framebuffer;

    /// <summary>What was last drawn into it; null when nothing was, as without a window.</summary>
    public override unsafe Pixels? ReadPixels()
    {
        if (UploadedId == 0) return null;
        var pixels = new Pixels(Width, Height);
        using Lock.Scope turn = Driver.TakeTurn();
        byte* rows = (byte*)Rlgl.ReadTexturePixels(UploadedId, Width, Height, PixelFormat.UncompressedR8G8B8A8);
        for (int row = 0; row < Height; row++) new ReadOnlySpan<byte>(rows + (Height - 1 - row) * Width * 4, Width * 4).CopyTo(pixels.Row(row));
        Raylib.MemFree(rows);
        return pixels;
    }

    public override void Dispose()
    {
        GpuLeftovers.AddFramebuffer(_framebuffer);
        _framebuffer = 0;
        base.Dispose();
    }

    protected override unsafe uint Upload()
    {
        uint color;
        fixed (byte* clear = new byte[Width * Height * 4]) color = Rlgl.LoadTexture(clear, Width, Height, PixelFormat.UncompressedR8G8B8A8, 1);
        SetSampling(color);
        uint before = Rlgl.GetActiveFramebuffer();
        _framebuffer = Rlgl.LoadFramebuffer();
        Rlgl.FramebufferAttach(_framebuffer, color, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        Rlgl.FramebufferAttach(_framebuffer, Rlgl.LoadTextureDepth(Width, Height, true), FramebufferAttachType.Depth,
            FramebufferAttachTextureType.Renderbuffer, 0);
        Rlgl.EnableFramebuffer(before);
        return color;
    }
}
