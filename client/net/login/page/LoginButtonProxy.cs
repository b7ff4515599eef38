namespace Tidewarden.Client;

/// <summary>The place of the login buttons. Which buttons there are depends on the publisher, so they are a template of their own.</summary>
public sealed class LoginButtonProxy : Component
{
    private GameAssetRequest? _assetRequest;
    private LoginButtonBase? _loginButton;

    public bool IsButtonCreated => _loginButton is not null;

    public IEnumerator CreateLoginButtons()
    {
        yield return _assetRequest ??= GameAssets.LoadAsync<Template>(GameAssets.PlatformPath + "LoginButton");
        if (IsButtonCreated || _assetRequest.As<Template>() is not { } template) yield break;
        _loginButton = template.Instantiate<LoginButtonBase>(Node);
        _loginButton.Init();
        GameManager.Instance.TrackNewUserConversion(GameAdEventName.Track_ShowLoginButton);
    }

    public void SetGreyStatus(bool isGrey) => _loginButton?.SetGrey(isGrey);

    protected override void OnDestroy() => _assetRequest?.Unload();
}
