namespace Tidewarden.Client;

/// <summary>The game's one door to the iOS side. There is none on a desktop, so every answer is negative.</summary>
public static class IOSNative
{
    public static string GetVersion() => GameSettings.Instance.Version;

    public static bool IsAppInstalled(string appName) => false;

    public static bool IsPushPermissionOn() => false;

    public static void CopyTextToClipboard(string text) => Device.Clipboard = text;

    public static void LaunchNativeShare(string url, Action<bool, string?>? callback) => callback?.Invoke(false, null);
}
