namespace Tidewarden.Client;

/// <summary>Hands a part of the screen to the device's share function, as a picture.</summary>
public sealed class ImgLocalShareMgr : PlainSingleton<ImgLocalShareMgr>
{
    public void Share(Rect area, ShareType type, Action<bool>? callback) => GameStateUtils.DisableInputUntil(Capture(area, type, callback));

    private static IEnumerator Capture(Rect area, ShareType type, Action<bool>? callback)
    {
        yield return Wait.EndOfFrame;
        byte[] picture = ScreenShotsUtils.Capture(area);
        yield return Wait.EndOfFrame;
        Debug.Log($"Share a picture: {type}");
        AndroidNative.ShareImg(picture, callback);
    }
}
