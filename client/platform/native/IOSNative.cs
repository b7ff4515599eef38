namespace Tidewarden.Client;

/// <summary>The game's one door to the iOS side. There is none on a desktop, so every answer is negative.</summary>
public static class IOSNative
{
    public static string GetVersion() => GameSettings.Instance.Version;

    public static bool IsAppInstalled(string appName) => false;

    public static bool IsPushPermissionOn() => false;

    public static void SignInApple(Action<SignInResult> onResult) => onResult(new SignInResult(false, false, "", null));

    public sealed record SignInResult(bool IsSuccess, bool IsCancel, string ErrorMsg, PlatformUserDataApple? UserData);

    public static void CopyTextToClipboard(string text) => Device.Clipboard = text;

    public static void LaunchNativeShare(string url, Action<bool, string?>? callback) => callback?.Invoke(false, null);
}
