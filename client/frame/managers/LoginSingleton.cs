namespace Tidewarden.Client;

/// <summary>
/// Base of the plain managers that know something of the player: none outlives its login. Whoever runs on past the login's end can
/// tell by <c>this != Instance</c>.
/// </summary>
public abstract class LoginSingleton<T> : PlainSingleton<T> where T : LoginSingleton<T>, new()
{
    static LoginSingleton() => LoginEnd.Happened += Reset;
}
