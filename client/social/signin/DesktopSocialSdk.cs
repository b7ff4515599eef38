namespace Tidewarden.Client;

/// <summary>
/// Stands in for the social platform on a desktop. An account is a name that somebody chose on this device; its token is worked out
/// from the two, so it is stored nowhere and the same name on another device is another player.
/// </summary>
public sealed class DesktopSocialSdk : ISocialSdk
{
    private const string SignedInKey = "Account.SignedIn";

    private static readonly KnownAccounts Known = new("Account.Known");

    public bool IsInitialized { get; private set; }

    public bool IsLoggedIn => SignedIn != "";

    public string AccessToken
    {
        get
        {
            if (!IsLoggedIn) return "";
            string token = AccountToken.Create(SignedIn, Device.Facts.Id);
            Redactor.Hide(token);
            return token;
        }
    }

    private static string SignedIn => Prefs.GetString(SignedInKey);

    public void Init(Action onReady)
    {
        IsInitialized = true;
        onReady();
    }

    public void ActivateApp() { }

    public void LogInWithReadPermissions(IReadOnlyList<string> permissions, Action<SocialSdkResult> callback)
    {
        LogOut(); // else a player who cancels would be taken for the one before
        CoroutineProxy.StartWithoutStop(AccountDialog.Ask(Known.Names, name =>
        {
            if (name is not null) Prefs.SetString(SignedInKey, Known.Use(name));
            callback(new SocialSdkResult(Cancelled: name is null));
        }));
    }

    public void LogOut() => Prefs.DeleteKey(SignedInKey);

    // There are no people behind this platform: what is addressed counts as sent, and there is nobody to choose.
    public void AppRequest(SocialRequest request, Action<SocialSdkResult>? callback) =>
        AnswerSoon(callback, new SocialSdkResult(Cancelled: request.To is null) { To = request.To ?? [] });

    public void Share(SocialPost post, Action<SocialSdkResult>? callback)
    {
        Device.Clipboard = $"{post.Title} {post.Link}";
        AnswerSoon(callback, new SocialSdkResult());
    }

    public void GetPicture(string query, Action<SocialSdkResult> callback) => AnswerSoon(callback, new SocialSdkResult());

    private static void AnswerSoon(Action<SocialSdkResult>? callback, SocialSdkResult result) =>
        CoroutineProxy.StartWithoutStop(Utils.DelayInvoke(() => callback?.Invoke(result), 0.1f));
}
