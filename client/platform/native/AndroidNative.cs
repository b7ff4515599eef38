namespace Tidewarden.Client;

/// <summary>The game's one door to the Android side. On another platform a call does nothing.</summary>
public static class AndroidNative
{
    private static Action<bool, string?>? _currentNativeShareCallback;

    static AndroidNative() => World.Resetting += () => (Activity, _currentNativeShareCallback) = (new DesktopActivity(), null);

    public static DesktopActivity Activity { get; set; } = new();

    private static DesktopActivity? Current => Utils.IsAndroid ? Activity : null;

    public static bool IsAppInstalled(string packageName) => Current?.isAppInstalled(packageName) ?? false;

    public static bool IsPushPermissionOn() => Current?.isNotificationEnabled() ?? false;

    public static void CopyTextToClipboard(string text) => Current?.copyTextToClipboard(text);

    public static string GetTextFromClipboard() => Current?.getTextFromClipboard() ?? "";

    public static void Quit() => Current?.OnExitGame();

    /// <summary>A share that still waits for its result is told that it failed.</summary>
    public static void LaunchNativeShare(string url, Action<bool, string?>? callback)
    {
        FinishShare(false, null);
        _currentNativeShareCallback = callback;
        Current?.LaunchNativeShare(url);
    }

    /// <summary>Called by the Android side; "0" is success.</summary>
    public static void OnLaunchNativeShareComplete(string result) => FinishShare(result == "0", result);

    private static void FinishShare(bool success, string? result)
    {
        Action<bool, string?>? callback = _currentNativeShareCallback;
        _currentNativeShareCallback = null;
        callback?.Invoke(success, result);
    }
}
