namespace Tidewarden.Client;

/// <summary>Which sign-in platform is in use.</summary>
public sealed class LoginPlatformManager : PlainSingleton<LoginPlatformManager>
{
    public LoginPlatformBase? CurrentLoginPlatform { get; set; }
}
