namespace Tidewarden.Client;

/// <summary>Starts the social platform's SDK once, and tells those who wait for it.</summary>
public static class FacebookUtil
{
    private const float LongestDelay = 15;

    private static bool s_sdkInitAlreadyCall;
    private static Action? _onSdkInited;

    static FacebookUtil() => World.Resetting += () =>
        (s_sdkInitAlreadyCall, IsSdkInited, _onSdkInited, Sdk) = (false, false, null, new DesktopSocialSdk());

    /// <summary>A test may put its own here before the start.</summary>
    public static ISocialSdk Sdk { get; set; } = new DesktopSocialSdk();

    public static bool IsSdkInited { get; private set; }

    /// <summary>The callback is called once: now if the SDK is ready, else when it is.</summary>
    public static void InitSdk(Action? callback)
    {
        _onSdkInited += callback;
        if (IsSdkInited)
        {
            TellWaiting();
        }
        else if (!s_sdkInitAlreadyCall)
        {
            s_sdkInitAlreadyCall = true;
            CoroutineProxy.StartWithoutStop(KeepAsking());
        }
    }

    private static IEnumerator KeepAsking()
    {
        for (float delay = 1; !Sdk.IsInitialized; delay = Math.Min(delay * 1.5f, LongestDelay))
        {
            Sdk.Init(OnInitComplete);
            yield return Wait.Seconds(delay);
        }
    }

    private static void OnInitComplete()
    {
        Sdk.ActivateApp();
        IsSdkInited = true;
        TellWaiting();
    }

    private static void TellWaiting()
    {
        Action? waiting = _onSdkInited;
        _onSdkInited = null;
        waiting?.Invoke();
    }
}
