namespace Tidewarden.Client;

/// <summary>One way of proving who the player is, before the game server is asked.</summary>
public abstract class LoginPlatformBase
{
    public abstract int LoginPlatformType { get; }

    public virtual bool IsGuest => false;

    public virtual string AccessToken => "";

    public string LogTag => GetType().Name;

    public virtual void InitializePlatform() { }

    public virtual void DestroyPlatform() { }

    /// <summary>Calls one of the two, now or later. The failure is told whether the player cancelled, and why it failed.</summary>
    /// <param name="isUseLocalRecord">Whether a sign-in that the platform still remembers will do.</param>
    public virtual void Login(Action onSuccess, Action<bool, string?> onFail, bool isUseLocalRecord) { }

    /// <summary>The first fields of the login request.</summary>
    public virtual Form CreateBaseLoginForm()
    {
        var form = new Form { ["loginType"] = LoginPlatformType };
        if (LoginPlatformType != LoginType.Guest && AccessToken != "") form.Add("access_token", AccessToken);
        return form;
    }

    public virtual void Logout() { }

    protected void Log(string message) => Debug.LogWithTag(LogTag, message);

    protected void LogError(string message) => Debug.LogErrorFormat("[{0}] {1}", LogTag, message);
}

/// <summary>Stands for no sign-in. It never answers.</summary>
public sealed class LoginPlatformNone : LoginPlatformBase
{
    public override int LoginPlatformType => LoginType.None;
}

/// <summary>The server knows a guest by the device's id, which is made once for each data folder.</summary>
public sealed class LoginPlatformGuest : LoginPlatformBase
{
    public override int LoginPlatformType => LoginType.Guest;

    public override bool IsGuest => true;

    public override void Login(Action onSuccess, Action<bool, string?> onFail, bool isUseLocalRecord) => onSuccess();
}
