namespace Tidewarden.Client;

/// <summary>What the build knows of WeChat and QQ.</summary>
public static class PlatformUtil
{
    // This build is registered with neither.
    public const string WXAppID = "";
    public const string QQAppID = "";

    public static bool IsWXInstalled() => false;

    public static bool NeedHideWXLoginButton() => Utils.IsIPhone;
}
