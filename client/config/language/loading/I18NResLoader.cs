namespace Tidewarden.Client;

internal enum EI18NResLocateType { None, Http, StreamingAssets }

/// <summary>Loads and answers for one entry of a resource list.</summary>
internal abstract class I18NResLoader : IDisposable
{
    private const string SchemeEnd = "://";

    public bool IsInitedSuccess { get; protected set; }

    protected EI18NResLocateType LocateType { get; private set; }

    /// <summary>The whole address of a download, or the path inside the packed data.</summary>
    protected string ResPath { get; private set; } = "";

    protected string ResName { get; private set; } = "";

    public IEnumerator Init(I18NResConf conf)
    {
        ResName = conf.name;
        (LocateType, ResPath) = I18NUrlProcessor.ReplaceWildcard(conf.resourcePath).Split(SchemeEnd, 2) switch
        {
            [("http" or "https") and var scheme, var rest] => (EI18NResLocateType.Http, scheme + SchemeEnd + rest),
            [var scheme, var rest] when conf.resourcePath.StartsWith(I18NUrlProcessor.PlaceHolder_CdnUrl, StringComparison.Ordinal) =>
                (EI18NResLocateType.Http, scheme + SchemeEnd + rest),
            ["StreamingAssets", var rest] => (EI18NResLocateType.StreamingAssets, rest),
            _ => (EI18NResLocateType.None, ""),
        };
        if (LocateType == EI18NResLocateType.None)
            Debug.LogError("[I18NResLoader] not supported res location:" + conf.resourcePath);
        return LoadConfig(conf);
    }

    /// <summary>Drops what is still being fetched in the background; what has come goes on answering.</summary>
    public virtual void StopFetching()
    {
    }

    public abstract void Dispose();

    public abstract bool ContainsResource(string resName);

    public abstract bool Query<T>(string resName, out T? result) where T : class;

    protected abstract IEnumerator LoadConfig(I18NResConf conf);
}

internal static class I18NResLoaderFactory
{
    public static I18NResLoader? Create(string unpackerType)
    {
        switch (unpackerType.ToLowerInvariant())
        {
            case I18NConstDefine.I18NUnpackerType_StringTable: return new I18NResLoader_StringTable();
            case I18NConstDefine.I18NUnpackerType_AssetBundle: return new I18NResLoader_AssetBundle();
        }
        Debug.LogError("[I18NResLoaderFactory] not supported unpacker type:" + unpackerType);
        return null;
    }
}
