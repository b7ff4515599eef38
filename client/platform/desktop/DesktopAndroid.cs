namespace Tidewarden.Client;

/// <summary>What answers behind <see cref="AndroidNative"/> on a desktop. A test derives from it to play another phone.</summary>
public class DesktopAndroid
{
    public virtual void init(bool withBilling)
    {
    }

    /// <summary>Whether the store really works is known only after a login, with <see cref="QueryPurchases"/>.</summary>
    public virtual void setup() => DesktopPhone.Later(static () => AndroidNative.OnSetupComplete("0"));

    public virtual void loadProductList(string pids) => DesktopStore.Describe(pids, "sku", "price", AndroidNative.OnProductInfoBack);

    public virtual void makePurchase(string orderId, string sku, string uid, string channel, string productType) => DesktopStore.Buy(sku, Tell);

    public virtual void consume(string token) => DesktopStore.Consume(token);

    /// <summary>Tells of every purchase that has not been consumed.</summary>
    public virtual void QueryPurchases() => DesktopStore.Restore(static code => AndroidNative.OnSetupComplete($"{code}"), Tell);

    /// <summary>Calls a method that sets up a plug-in. A desktop has no plug-in that needs it.</summary>
    public virtual void CallStatic(string className, string method)
    {
    }

    /// <summary>Calls a plug-in's method that takes texts and returns one. A desktop has only the messenger's.</summary>
    public virtual string CallStatic(string className, string method, IReadOnlyList<string> texts)
    {
        bool isMessenger = className == FacebookMessengerUtils.PluginClass && method == FacebookMessengerUtils.PluginMethod;
        return isMessenger ? DesktopMessenger.ShareToMessengerNormal(texts) : "";
    }

    public virtual void JumpToSendSMS(string number, string content) => CoroutineProxy.Start(SmsSheet.Compose(number, content));

    public virtual void shareText(string subject, string body) => Device.Clipboard = $"{subject}\n{body}".Trim();

    public virtual void LaunchNativeShare(string text) => DesktopPhone.ShareText(text, AndroidNative.OnLaunchNativeShareComplete);

    public virtual void ShareImg(byte[] bytes) => DesktopPhone.ShareImage(bytes, AndroidNative.OnLaunchNativeShareComplete);

    public virtual bool isAppInstalled(string packageName) => DesktopPhone.HasApp(packageName);

    public virtual void copyTextToClipboard(string text) => Device.Clipboard = text;

    public virtual string getTextFromClipboard() => Device.Clipboard;

    public virtual bool isNotificationEnabled() => DesktopNotifications.IsAllowed;

    public virtual void requestPermission() => DesktopNotifications.AskPermission();

    public virtual void vibrate(int milliseconds) => Tremble.For(milliseconds / 1000f);

    /// <summary>The link that started the program; empty from the second call on.</summary>
    public virtual string getLaunchUrlData() => DesktopLinks.TakeLaunchLink();

    public virtual void OnExitGame() => Application.Quit();

    private static void Tell(StorePurchase purchase) => AndroidNative.OnTransactionComplete(new JsonObject
    {
        ["ret"] = purchase.Code,
        ["sku"] = purchase.ProductId,
        ["originalJson"] = purchase.Receipt,
        ["signature"] = purchase.Signature,
        ["token"] = purchase.Token,
    }.ToJsonString());
}
