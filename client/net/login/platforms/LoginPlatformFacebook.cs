namespace Tidewarden.Client;

/// <summary>Signing in with an account, and the way to the social platform's requests, posts and pictures.</summary>
public sealed class LoginPlatformFacebook : LoginPlatformBase
{
    public static readonly IReadOnlyList<string> LoginPermissions = ["public_profile", "email", "user_friends", "user_gender"];

    private const int MostInvited = 100;

    private Action? _onSuccess;
    private Action<bool, string?>? _onFail;
    private Action? _initCallback;
    private Action<Texture?>? _headCallback;

    public override int LoginPlatformType => LoginType.Facebook;

    public override string AccessToken => Sdk.AccessToken;

    private static ISocialSdk Sdk => FacebookUtil.Sdk;

    public override void InitializePlatform()
    {
        FacebookUtil.InitSdk(OnSdkReady);
        GameManager.Instance?.AddGamePauseEvent(OnPause);
    }

    public override void DestroyPlatform() => GameManager.Instance?.RemoveGamePauseEvent(OnPause);

    public override void Login(Action onSuccess, Action<bool, string?> onFail, bool isUseLocalRecord)
    {
        _onSuccess = onSuccess;
        _onFail = onFail;
        if (FacebookUtil.IsSdkInited) InnerLogin(isUseLocalRecord);
        else _initCallback = () => InnerLogin(isUseLocalRecord);
    }

    public override void Logout()
    {
        _onSuccess = null;
        _onFail = null;
        _initCallback = null;
        Sdk.LogOut();
    }

    public void AppRequest(string message, IReadOnlyList<string> to, string data, string title, Action<SocialSdkResult>? callback) =>
        Sdk.AppRequest(new SocialRequest(message, title, to, null, null, data), callback);

    public void InviteRequest(string message, IReadOnlyList<string>? filters, string title, Action<SocialSdkResult>? callback) =>
        Sdk.AppRequest(new SocialRequest(message, title, null, filters, MostInvited, ""), callback);

    public void ShareLink(string feedUrl, string contentTitle, string contentDescription, string? picPath, Action<SocialSdkResult>? callback)
    {
        Debug.Log("ShareLink feedUrl:", feedUrl);
        Debug.Log("ShareLink contentTitle:", contentTitle);
        Debug.Log("ShareLink contentDescription:", contentDescription);
        Debug.Log("ShareLink picPath:", picPath);
        Sdk.Share(new SocialPost(feedUrl, contentTitle, contentDescription, picPath is "" ? null : picPath), callback);
    }

    public void FeedShare(
        string toId, string feedUrl, string linkName, string linkCaption, string linkDescription, string? picPath, Action<SocialSdkResult>? callback)
    {
        Debug.Log("FeedShare toId:", toId);
        Debug.Log("FeedShare feedUrl:", feedUrl);
        Debug.Log("FeedShare linkName:", linkName);
        Debug.Log("FeedShare linkCaption:", linkCaption);
        Debug.Log("FeedShare linkDescription:", linkDescription);
        Debug.Log("FeedShare picPath:", picPath);
        Sdk.Share(new SocialPost(feedUrl, linkName, linkDescription, picPath is "" ? null : picPath, toId, linkCaption), callback);
    }

    /// <summary>One picture at a time: a second request takes over the answer to the first. After an error there is no call.</summary>
    public void GetHeadImg(string id, Action<Texture?> callback)
    {
        _headCallback = callback;
        Sdk.GetPicture($"/{id}/picture?height=1024&width=1024", result =>
        {
            if (result.Error != "") LogError("Get user head error. " + result.Error);
            else _headCallback(result.Texture);
        });
    }

    private void OnSdkReady()
    {
        Sdk.ActivateApp();
        Action? pending = _initCallback;
        _initCallback = null;
        pending?.Invoke();
    }

    private void OnPause(bool paused)
    {
        if (!paused && FacebookUtil.IsSdkInited) Sdk.ActivateApp();
    }

    private void InnerLogin(bool isUseLocalRecord)
    {
        Log($"IsLoggedIn={Sdk.IsLoggedIn}, isUseLocalRecord={isUseLocalRecord}");
        if (Sdk.IsLoggedIn && isUseLocalRecord) _onSuccess?.Invoke();
        else Sdk.LogInWithReadPermissions(LoginPermissions, OnLoginAnswer);
    }

    private void OnLoginAnswer(SocialSdkResult answer)
    {
        Log("The sign-in has been answered");
        if (Sdk.IsLoggedIn)
        {
            _onSuccess?.Invoke();
            return;
        }

        _onFail?.Invoke(answer.Cancelled, answer.Error);
        Logout();
    }
}
