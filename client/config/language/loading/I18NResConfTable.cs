namespace Tidewarden.Client;

/// <summary>A language's resource list.</summary>
internal sealed class I18NResConfTable
{
    private readonly OrderedDictionary<string, I18NResConf> _resConfigTable = [];

    /// <summary>Null, and logged, for an unknown kind of file and for one that is no list. Any thread may call it.</summary>
    public static I18NResConfTable? Parse(string type, byte[] data)
    {
        if (I18NResConfTableParserFactory.Create(type.ToLowerInvariant()) is { } parser) return parser.Parse(data);
        Debug.LogError("[I18NResConfTable] not supported conf type:" + type);
        return null;
    }

    /// <summary>A later entry of the same name takes the place of the earlier one.</summary>
    public void AddConfItem(I18NResConf conf)
    {
        if (conf.name == "" || conf.unpackerType == "")
        {
            Debug.LogError("[I18NResConfTable] skipped an incomplete entry: " + conf);
        }
        else
        {
            _resConfigTable[conf.name] = conf;
        }
    }

    public I18NResConf? GetResConf(string name)
    {
        if (_resConfigTable.TryGetValue(name, out I18NResConf? conf)) return conf;
        Debug.LogError("[I18NResConfTable] cannot find resconf, name=" + name);
        return null;
    }

    public IEnumerable<I18NResConf> GetResConfList() => _resConfigTable.Values;
}
