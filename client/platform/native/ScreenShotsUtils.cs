namespace Tidewarden.Client;

/// <summary>Pictures of the screen, for sharing.</summary>
public static class ScreenShotsUtils
{
    private const int _shareImageSaveWidth = 640;
    private const int _encodeToJPGQuality = 100;

    /// <summary>What the rectangle covers, as a JPEG 640 pixels wide.</summary>
    /// <remarks>Call it after <see cref="Wait.EndOfFrame"/>; without a window it is black.</remarks>
    public static byte[] Capture(Rect imageRect)
    {
        Box area = UIUtils.UISpaceToScreen(imageRect);
        Debug.LogFormat("rect={0}", area);
        Pixels pixels = Screen.Read(area) ?? new Pixels(Math.Max(1, (int)area.Width), Math.Max(1, (int)area.Height));

        float ratio = pixels.Width / (float)_shareImageSaveWidth;
        Debug.LogFormat("_shareImageSaveWidth={0}, resizeRatio={1}", _shareImageSaveWidth, ratio);
        using Texture read = Texture.FromPixels(pixels.Width, pixels.Height, pixels.Bytes);
        using Texture scaled = ScaleTexture(read, _shareImageSaveWidth, Math.Max(1, (int)(pixels.Height / ratio)));
        return GetTextureBytes(scaled);
    }

    public static Texture ScaleTexture(Texture source, int targetWidth, int targetHeight) => Utils.ScaleTexture(source, targetWidth, targetHeight);

    /// <summary>Empty for a texture whose pixels cannot be read.</summary>
    public static byte[] GetTextureBytes(Texture texture) => texture.ReadPixels()?.ToJpeg(_encodeToJPGQuality) ?? [];
}
