namespace Tidewarden.Client;

/// <summary>What answers behind <see cref="IOSNative"/> on a desktop. A test derives from it to play another phone.</summary>
public class DesktopIPhone
{
    public virtual string __getVersion() => GameSettings.Instance.Version;

    public virtual string getDiveceInfo()
    {
        DeviceFacts facts = Device.Facts;
        var info = new JsonObject { ["deviceName"] = facts.Model, ["deviceModel"] = facts.Model, ["Language"] = facts.Language };
        return info.ToJsonString();
    }

    /// <summary>Stands in for the phone's sign-in. As on the social platform, an account is a name that was chosen on this device.</summary>
    public virtual void _OnSignInWithApple()
    {
        var known = new KnownAccounts(KnownAccounts.OnIPhone);
        CoroutineProxy.StartWithoutStop(AccountDialog.Ask(known.Names, OnAnswer));

        void OnAnswer(string? typed)
        {
            JsonObject result = typed is null
                ? new JsonObject { ["success"] = false, ["errorCode"] = IOSNative.SignInResult.Cancelled }
                : Credential(known.Use(typed));
            IOSNative.OnSignInWithAppleResult(result.ToJsonString());
        }
    }

    public virtual void _OpenPushAuthUI() => DesktopNotifications.AskPermission();

    public virtual bool _IsPushPermissionOn() => DesktopNotifications.IsAllowed;

    public virtual void _CopyTextToClipboard(string text) => Device.Clipboard = text;

    public virtual void _Vibrate(int kind) => Tremble.For((IOSNative.VibrateType)kind switch
    {
        IOSNative.VibrateType.Short => 0.03f,
        IOSNative.VibrateType.Middle => 0.1f,
        _ => 0.3f,
    });

    public virtual bool IsAppInstall(string appName) => DesktopPhone.HasApp(appName);

    public virtual void _QueryProductInfo(string ids) =>
        DesktopStore.Describe(ids, "productIdentifier", "localizedPrice", IOSNative.OnProductInfoBack);

    public virtual void _Buy(string productId) => DesktopStore.Buy(productId, Tell);

    public virtual void _RestoreTransaction() => DesktopStore.Restore(null, Tell);

    public virtual void _FinishTransaction(string key) => DesktopStore.Consume(key);

    public virtual void ShareText(string text) => DesktopPhone.ShareText(text, IOSNative.OnLaunchNativeShareComplete);

    public virtual void ShareImage(byte[] bytes) => DesktopPhone.ShareImage(bytes, IOSNative.OnLaunchNativeShareComplete);

    private static JsonObject Credential(string name) => new()
    {
        ["success"] = true,
        ["code"] = PlayerKeys.TokenOf(name),
        ["user"] = Utils.StringToMD5(name),
        ["givenName"] = name,
        ["familyName"] = "",
        ["email"] = "",
    };

    private static void Tell(StorePurchase purchase) => IOSNative.OnTransactionComplete(new JsonObject
    {
        ["ret"] = purchase.Code,
        ["productId"] = purchase.ProductId,
        ["Receipt"] = purchase.Code == 0 ? purchase.Receipt + StorePaths.SignatureSeparator + purchase.Signature : "",
        ["key"] = purchase.Token,
    }.ToJsonString());
}
