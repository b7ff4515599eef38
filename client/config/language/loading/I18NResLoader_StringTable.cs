namespace Tidewarden.Client;

internal sealed class I18NResLoader_StringTable : I18NResLoader
{
    private I18NResLoaderAppointedParam_StringTable? _appointedParam;
    private Dictionary<string, string> _stringTable = [];
    private Routine? _backgroundDownload;

    // The table may be shared, and by now belong to another language: what is still on its way must not reach it.
    public override void StopFetching() => _backgroundDownload?.Stop();

    public override void Dispose() => StopFetching();

    public override bool ContainsResource(string resName) => _stringTable.ContainsKey(resName);

    public override bool Query<T>(string resName, out T? result) where T : class
    {
        bool found = _stringTable.TryGetValue(resName, out string? text);
        if (!found && Debug.enabled)
            Debug.LogWarning($"[I18NResLoader_StringTable][{ResName}] not value found, key={resName}");
        result = (text ?? "") as T;
        return found;
    }

    protected override IEnumerator LoadConfig(I18NResConf conf)
    {
        _appointedParam = I18NManager.Instance.GetLoaderAppointedParam(conf.name) as I18NResLoaderAppointedParam_StringTable;
        _stringTable = _appointedParam?.AppointedStringTable ?? [];
        bool hasTable = _appointedParam?.HasAppointedStringTable() == true;
        string md5 = conf.resourcePath[(conf.resourcePath.LastIndexOf('-') + 1)..].Replace(".txt", "");
        Debug.Log($"[I18NResLoader_StringTable] LoadConfig type = {conf.name}, md5 = {md5}");

        if (_appointedParam?.IsNoNeedToLoad?.Invoke(md5) == true && hasTable)
        {
            Debug.Log($"[I18NResLoader_StringTable] Match local file with type = {conf.name}, md5 = {md5}");
            IsInitedSuccess = true;
        }
        else if (LocateType != EI18NResLocateType.Http)
        {
            Debug.LogError("[I18NResLoader_StringTable] Not supported path:" + conf.resourcePath);
        }
        else if (hasTable && _appointedParam!.IsNoNeedToWaitOnLogin)
        {
            IsInitedSuccess = true;
            _backgroundDownload = CoroutineProxy.StartWithoutStop(Fetch(I18NConstDefine.HttpRetryTimesForNotLoginRequireType, Take));
        }
        else
        {
            yield return Fetch(I18NConstDefine.HttpRetryTimes, entries =>
            {
                IsInitedSuccess = entries is not null;
                if (IsInitedSuccess) Take(entries);
                else Debug.LogError("[I18NResLoader_StringTable] Load config error:" + ResPath);
            });
        }
    }

    private IEnumerator Fetch(int retries, Action<Dictionary<string, string>?> onComplete) =>
        new I18NConfRetriever_HTTP(retries).Retrive(ResPath, static body => body.Length > 0 ? TextParser.Read(body) : null, onComplete);

    private void Take(Dictionary<string, string>? entries)
    {
        if (entries is not null) TextParser.Merge(entries, _stringTable);
        _appointedParam?.OnLoadDone?.Invoke();
    }
}
