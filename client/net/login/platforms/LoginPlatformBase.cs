namespace Tidewarden.Client;

/// <summary>One way of signing in.</summary>
public abstract class LoginPlatformBase
{
    public virtual bool IsGuest => false;

    public virtual void Logout() { }
}
