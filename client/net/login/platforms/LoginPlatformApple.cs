namespace Tidewarden.Client;

/// <summary>Sign in with Apple. It brings no friends, so the game treats it as a guest.</summary>
public sealed class LoginPlatformApple : LoginPlatformBase
{
    private PlatformUserDataApple? _userData;

    public override int LoginPlatformType => LoginType.Apple;

    public override bool IsGuest => true;

    public override void Login(Action onSuccess, Action<bool, string?> onFail, bool isUseLocalRecord)
    {
        Log("Begin apple login");
        IOSNative.SignInApple(result =>
        {
            if (!result.IsSuccess)
            {
                onFail(result.IsCancel, result.ErrorMsg);
                return;
            }

            _userData = result.UserData;
            onSuccess();
        });
    }

    public override Form CreateBaseLoginForm()
    {
        var form = new Form { ["loginType"] = LoginPlatformType };
        if (_userData is null) return form;
        form.Add("access_token", _userData.AccessToken);
        form.Add("siteuid", _userData.Uid);
        form.Add("name", _userData.Name);
        form.Add("email", _userData.Email);
        return form;
    }
}

/// <summary>The credential of a sign-in with Apple. None of it may reach a log.</summary>
public sealed class PlatformUserDataApple
{
    public PlatformUserDataApple(string token, string id, string name, string email)
    {
        AccessToken = token;
        Uid = id;
        Name = name;
        Email = email;
        foreach (string secret in (ReadOnlySpan<string>)[token, id, name, email]) Redactor.Hide(secret);
        Debug.LogWithTag(nameof(PlatformUserDataApple), this);
    }

    public string AccessToken { get; }

    public string Uid { get; }

    public string Name { get; }

    public string Email { get; }

    public override string ToString() => $"Parse credential:\nuid: {Redactor.Mask}\nname: {Redactor.Mask}\nemail: {Redactor.Mask}";
}
