namespace Tidewarden.Client;

/// <summary>The bridge to the messenger's plug-in. One message is under way at a time.</summary>
public static class FacebookMessengerUtils
{
    internal const string PluginClass = "com.corvane.messenger.MessengerShare", PluginMethod = "ShareToMessengerNormal";

    static FacebookMessengerUtils() => World.Resetting += () => s_receiver = null;

    internal static FacebookMessengerReceiver? s_receiver { get; private set; }

    public static void ShareToMessengerNormal(
        Action<bool, string> callback, string mainTitle, string subTitle, string imageUrl, string buttonText, string buttonUrl)
    {
        s_receiver ??= new Node("_FacebookMessengerMessageReceiver") { KeptAcrossScenes = true }.Add<FacebookMessengerReceiver>();
        s_receiver.Await(callback);
        string[] texts = [mainTitle, subTitle, imageUrl, buttonText, buttonUrl];
        string result = AndroidNative.Ask(side => side.CallStatic(PluginClass, PluginMethod, texts), "");
        Debug.Log("ShareToMessengerNormal result=", result);
    }
}

/// <summary>Takes the plug-in's answer. The messenger never says whether a message left, so each ends as one success.</summary>
public sealed class FacebookMessengerReceiver : Component
{
    private const float PatienceSeconds = 3;

    private bool _hasCallback;
    private Routine? _autoFakeCallbackCoroutine;

    public Action<bool, string>? ShareCallback { get; private set; }

    public void OnShareResult(string text)
    {
        Debug.Log("FacebookMessengerReceiver.OnShareResult:", text);
        if (_hasCallback) return;
        _hasCallback = true;
        _autoFakeCallbackCoroutine?.Stop();
        Action<bool, string>? callback = ShareCallback;
        ShareCallback = null; // first, as the callback may send the next message
        callback?.Invoke(true, "true");
    }

    internal void Await(Action<bool, string> callback)
    {
        _autoFakeCallbackCoroutine?.Stop();
        ShareCallback = callback;
        _hasCallback = false;
        _autoFakeCallbackCoroutine = Run(Utils.DelayInvoke(() => OnShareResult("AutoFakeCallback"), PatienceSeconds));
    }
}
