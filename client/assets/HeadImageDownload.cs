namespace Tidewarden.Client;

/// <summary>Head pictures by address.</summary>
public sealed class HeadImageDownload : PlainSingleton<HeadImageDownload>
{
    public void GetImageFromUrl(string url)
    {
    }
}
