using System.Globalization;
using pb;

namespace Tidewarden.Client;

public enum E_I18NINITSTATUS { None, Ing, Failed, Success }

/// <summary>Every localised resource by its key: texts, picture addresses, archive names, sprites, fonts. Null until a language has loaded.</summary>
public sealed class I18NManager : PlainSingleton<I18NManager>
{
    /// <summary>The oldest version of the client for which an archive may be published under a name of its own.</summary>
    public const string CompatibleVersion = "2.24.0";

    private readonly Dictionary<string, I18NResLoaderAppointedParam> _resLoaderAppointedParamDict = [];
    private E_I18NINITSTATUS _initStatus;
    private I18NVersionLocalConfigAry? _lastValidConf;

    // A language that has loaded stays in use while another is on its way, and when that one fails.
    private I18NResManager? _curLocalizedResManager;
    private Routine? _initCoroutine;

    /// <summary>Raised at the end of every attempt that is not stopped, with whether it succeeded.</summary>
    public event Action<bool>? OnInitializeComplete;

    public bool IsInitializing => _initStatus == E_I18NINITSTATUS.Ing;

    public bool IsInitedSuccess => _initStatus == E_I18NINITSTATUS.Success;

    /// <summary>From the array that the version check's reply has under "i18nVersionLocal".</summary>
    public void InitializeByJson(IEnumerable<JsonNode?>? jsonArray)
    {
        if (I18NVersionRecord.ConvertJsonToI18NVersionLocalConfig(jsonArray) is { } record) Initialize(record);
        else Debug.LogError("[I18NManager] failed to parse version config from json");
    }

    public IEnumerator InitializeWithConfigCenter()
    {
        I18NVersionLocalConfigAry? record = null;
        yield return ConfigCenterMgr.Instance.RequestConfig<I18NVersionLocalConfigAry>(I18NConstDefine.RootConfKey, table => record = table);
        Initialize(record);
        yield return WaitForInitialized();
    }

    public void InitializeByLastValidConf()
    {
        if (_lastValidConf is null) Debug.LogError("[I18NManager] no last valid config to init");
        else Initialize(_lastValidConf);
    }

    /// <summary>
    /// Gives up whatever is on its way for the language before, and loads the current one. Until that has succeeded the old
    /// addresses, fonts and pictures serve: they are on the screen, and without the addresses no archive could be fetched.
    /// </summary>
    public void FollowLanguage()
    {
        StopInitializing();
        _curLocalizedResManager?.StopFetching();
        InitializeByLastValidConf();
    }

    /// <summary>Loads the current language. Ignored while a load runs.</summary>
    public void Initialize(I18NVersionLocalConfigAry? confArray)
    {
        if (IsInitializing) return;
        _initStatus = E_I18NINITSTATUS.Ing;
        Routine routine = CoroutineProxy.StartWithoutStop(InitializeByVersionConfig(confArray));
        if (!routine.IsDone) _initCoroutine = routine;
        routine.Finally(() =>
        {
            if (routine.Failed) InitFinish(false);
        });
    }

    public IEnumerator WaitForInitialized()
    {
        if (_initStatus == E_I18NINITSTATUS.None)
            Debug.LogError("[I18NManager] i18nmgr is not initializing while WaitForInitialized() is called!");
        while (IsInitializing) yield return null;
    }

    /// <summary>Counts from the next initialisation on.</summary>
    public void RegisterLoaderAppointedParam(string resType, I18NResLoaderAppointedParam param) => _resLoaderAppointedParamDict[resType] = param;

    public string GetCurrentLocalizedLanguage() => _curLocalizedResManager?.CurLocalizedLanguage ?? "";

    /// <summary>Back to before the first initialisation; the last valid record and the appointed parameters are kept.</summary>
    public void Dispose()
    {
        StopInitializing();
        DisposeLocalizeResManager();
    }

    public void DisposeLocalizeResManager()
    {
        _curLocalizedResManager?.Dispose();
        _curLocalizedResManager = null;
    }

    public T? Query<T>(string key, string resType) where T : class
    {
        if (_curLocalizedResManager is { } resources)
            return resources.Query(out T? result, key, resType) ? result : null;
        if (!IsInitedSuccess && Debug.enabled)
            Debug.LogWarning($"[I18NManager] not initialized(status={_initStatus}) while query asset: name={key}, type={resType}");
        return null;
    }

    public bool Contains(string key, string resType) => _curLocalizedResManager?.Contains(key, resType) == true;

    /// <summary>Whether the language has any resource of a type.</summary>
    public bool Lists(string resType) => _curLocalizedResManager?.Lists(resType) == true;

    public string? QueryText(string key, string type) => Query<string>(key, type);

    public string? QueryLanguageText(string key) => QueryText(key, I18NGameResType.Language);

    public string? QueryCdnImageUrl(string key) => QueryText(key, I18NGameResType.CdnImageUrl);

    /// <summary>The texts of key + "0", key + "1" and so on up to the first gap; null in place of none.</summary>
    public string[]? QueryTextArray(string key, string type)
    {
        List<string> texts = [];
        while (QueryText(key + texts.Count, type) is { } text) texts.Add(text);
        return texts.Count > 0 ? [.. texts] : null;
    }

    public string[]? QueryLanguageTextArray(string key) => QueryTextArray(key, I18NGameResType.Language);

    /// <summary>The published file name of an archive.</summary>
    public string? QueryDynamicAssetBundleName(string key) => QueryText($"{key}.{Utils.GetPlatformFolder()}", I18NGameResType.AssetBundleTable);

    public string QueryDynamicModuleAssetABName(string key) => QueryDynamicText(key, I18NGameResType.AssetBundleTable);

    /// <summary>The key with the newest version behind it for which there is an entry ("ui_2.27.5"), else the key itself.</summary>
    public string QueryDynamicText(string key, string type) => QueryDynamicText(key, type, Global.Version);

    public Sprite? QuerySprite(string key, string type) => Query<Sprite>(key, type);

    public Font? QueryLocalizedFont(string key) => Query<Font>(key, I18NGameResType.LocalizedArtFont);

    public Font? QueryGeneralFont(string key) => Query<Font>(key, I18NGameResType.LocalizedTTFFont);

    public SkeletonData? QueryLocalizedSpine(string key) => Query<SkeletonData>(key, I18NGameResType.LocalizedSpine);

    internal I18NResLoaderAppointedParam? GetLoaderAppointedParam(string resType) => _resLoaderAppointedParamDict.GetValueOrDefault(resType);

    internal string QueryDynamicText(string key, string type, string version)
    {
        int lastPoint = version.LastIndexOf('.');
        if (lastPoint < 0 || !Lists(type)) return key;
        string head = version[..lastPoint];
        while (true)
        {
            string candidate = $"{key}_{head}{version[lastPoint..]}";
            string entry = $"{candidate}.{Utils.GetPlatformFolder()}";
            if (Contains(entry, type) && QueryText(entry, type) is { Length: > 0 }) return candidate;
            if (string.CompareOrdinal(head, CompatibleVersion) < 0 || !decimal.TryParse(head, CultureInfo.InvariantCulture, out decimal number))
                return key;
            head = (number - 0.01m).ToString("F2", CultureInfo.InvariantCulture);
        }
    }

    private void StopInitializing()
    {
        _initCoroutine?.Stop();
        _initCoroutine = null;
        _initStatus = E_I18NINITSTATUS.None;
    }

    private IEnumerator InitializeByVersionConfig(I18NVersionLocalConfigAry? record)
    {
        I18NResManager? loaded = null;
        if (I18NVersionRecord.GetCurrentVersionLocalConfig(record, Global.FullVersion) is { } entry)
            yield return LoadLocalizeResManager(entry, LanguageController.CurrentLanguage, result => loaded = result);
        else
            Debug.LogError("[I18NManager] Can not find config for current version");

        if (loaded is not null)
        {
            DisposeLocalizeResManager();
            _curLocalizedResManager = loaded;
            _lastValidConf = record;
        }
        InitFinish(loaded is not null);
    }

    private static IEnumerator LoadLocalizeResManager(I18NVersionLocalConfig entry, string language, Action<I18NResManager?> onComplete)
    {
        if (I18NLocalizeLanguageConfig.CopyFromProtobuf(I18NVersionRecord.GetLocalConfigByLanguage(entry, language)) is { } config)
            yield return new I18NResManager(language).ParseConfAndLoadRes(config, onComplete);
        else
            Debug.LogError("[I18NManager] cannot find local config of " + language);
    }

    private void InitFinish(bool success)
    {
        if (!success) Debug.LogError("[I18NManager] init failed");
        _initStatus = success ? E_I18NINITSTATUS.Success : E_I18NINITSTATUS.Failed;
        foreach (Action<bool> listener in Delegate.EnumerateInvocationList(OnInitializeComplete)) Log.Guard(listener, success);
    }
}
