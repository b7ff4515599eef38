namespace Tidewarden.Client;

/// <summary>Shares a part of the screen as a picture. The device has nothing to hand it to yet, so it always fails.</summary>
public sealed class ImgLocalShareMgr : PlainSingleton<ImgLocalShareMgr>
{
    public void Share(Rect area, ShareType type, Action<bool>? callback) => callback?.Invoke(false);
}
