namespace Tidewarden.Client;

/// <summary>All resources of one language.</summary>
internal sealed class I18NResManager(string languageName) : IDisposable
{
    private static readonly HashSet<string> s_notSupportedResTypeSet =
        ["Texture2D.Localized", "Audio.Localized", "Sprite.Platform", "GeneralConfigUrl"];

    private readonly Dictionary<string, I18NResLoader> _resLoaderDict = [];

    public string CurLocalizedLanguage => languageName;

    /// <summary>Reports itself when every supported resource has loaded, else null. What a failed or stopped load had taken is given back.</summary>
    public IEnumerator ParseConfAndLoadRes(I18NLocalizeLanguageConfig config, Action<I18NResManager?> onComplete)
    {
        string path = config.ResourcePath;
        string parserType = path[(path.LastIndexOf('.') + 1)..].Split('?')[0];
        I18NResConfTable? table = null;
        yield return I18NConfRetrieveFactory.RetrieveData(
            path, config.RetrieverType, bytes => I18NResConfTable.Parse(parserType, bytes), read => table = read);
        if (table is null)
        {
            Debug.LogError($"[I18NResManager] RetrieveData failed: path={path}, type={config.RetrieverType}");
            onComplete(null);
            yield break;
        }

        var loaded = new CoroutineResult();
        try
        {
            yield return LoadAll(table, loaded);
        }
        finally
        {
            if (!loaded.result) Dispose();
        }
        onComplete(loaded.result ? this : null);
    }

    public bool Lists(string resType) => _resLoaderDict.ContainsKey(resType);

    public bool Query<T>(out T? result, string key, string resType) where T : class
    {
        result = null;
        return LoaderOf(resType)?.Query(key, out result) == true;
    }

    public bool Contains(string key, string resType) => LoaderOf(resType)?.ContainsResource(key) == true;

    public void StopFetching()
    {
        foreach (I18NResLoader loader in _resLoaderDict.Values) loader.StopFetching();
    }

    public void Dispose()
    {
        foreach (I18NResLoader loader in _resLoaderDict.Values) loader.Dispose();
        _resLoaderDict.Clear();
    }

    private IEnumerator LoadAll(I18NResConfTable table, CoroutineResult loaded)
    {
        foreach (I18NResConf conf in table.GetResConfList())
        {
            if (s_notSupportedResTypeSet.Contains(conf.name)) continue;
            if (I18NResLoaderFactory.Create(conf.unpackerType) is not { } loader) yield break;
            _resLoaderDict[conf.name] = loader;
            yield return loader.Init(conf);
            if (!loader.IsInitedSuccess) yield break;
        }
        loaded.SetResult(true);
    }

    private I18NResLoader? LoaderOf(string resType)
    {
        if (_resLoaderDict.TryGetValue(resType, out I18NResLoader? loader)) return loader;
        Debug.LogError("[I18NResManager] Invalid resType:" + resType);
        return null;
    }
}
