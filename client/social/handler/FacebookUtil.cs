using pb;

namespace Tidewarden.Client;

/// <summary>Starts the social platform's SDK once, and tells those who wait for it. It also keeps the messenger's table.</summary>
public static class FacebookUtil
{
    private const float LongestDelay = 15;

    private static readonly Dictionary<string, ShareToMessageConfig> s_MessengerShareConfigDict = [], s_MessengerQuietConfigDict = [];
    private static bool s_sdkInitAlreadyCall;
    private static Action? _onSdkInited;

    static FacebookUtil()
    {
        World.Resetting += () =>
        {
            s_sdkInitAlreadyCall = false;
            IsSdkInited = false;
            _onSdkInited = null;
            Sdk = new DesktopSocialSdk();
            s_MessengerShareConfigDict.Clear();
            s_MessengerQuietConfigDict.Clear();
        };
    }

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

    [OnLogin(LoginStep.LoadMessengerConfig)]
    public static void LoadMessengerConfig() => CoroutineProxy.StartWithoutStop(
        ConfigCenterMgr.Instance.RequestConfig<ShareToMessageConfigAry>(ConfigKeys.MessengerShare, OnLoadMessengerConfigSuccess, static () => { }));

    public static ShareToMessageConfig? GetMessengerShareConfig(string key) => RowOf(s_MessengerShareConfigDict, key);

    public static ShareToMessageConfig? GetMessengerQuietConfig(string key) => RowOf(s_MessengerQuietConfigDict, key);

    private static void OnLoadMessengerConfigSuccess(ShareToMessageConfigAry table)
    {
        foreach (ShareToMessageConfig row in table.Ary.Where(row => row.Language == LanguageController.CurrentLanguage))
        {
            if (!int.TryParse(row.Type, out int kind)) continue;
            if (kind == 0) s_MessengerShareConfigDict[row.SubType] = row;
            else if (kind == 1) s_MessengerQuietConfigDict[row.SubType] = row;
        }
    }

    private static ShareToMessageConfig? RowOf(Dictionary<string, ShareToMessageConfig> rows, string key)
    {
        if (rows.TryGetValue(key, out ShareToMessageConfig? row)) return row;
        Debug.LogWarning("Get messenger config fail, with type = " + key);
        LoadMessengerConfig();
        return null;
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
