namespace Tidewarden.Client;

/// <summary>The copies of tables on this device, and the record of which published file each of them is.</summary>
internal sealed class ConfigStore
{
    private const string BuiltInEnding = ".bytes";

    private readonly string _folder = DataFolder.PathOf(ConfigCenterMgr.ConfigFolderName);
    private readonly string _builtInFolder;
    private readonly Dictionary<string, ConfigInfo> _builtInRecord;
    private readonly Dictionary<string, ConfigInfo> _localRecordDict;

    /// <param name="builtInFolder">Where the copies that ship with the program lie, if any do.</param>
    public ConfigStore(string builtInFolder)
    {
        _builtInFolder = builtInFolder;
        _builtInRecord = ConfigInfo.Deserialize(ReadIfThere(Path.Combine(_builtInFolder, ConfigCenterMgr.ConfigInfoFileName)));
        byte[]? own = ReadIfThere(PathOf(ConfigCenterMgr.ConfigInfoFileName));
        _localRecordDict = own is null ? new(_builtInRecord) : ConfigInfo.Deserialize(own);
    }

    /// <summary>The published file that the record names for a key; empty for none.</summary>
    public string this[string key]
    {
        get => _localRecordDict.TryGetValue(key, out ConfigInfo info) ? info.fileName : "";
        set => _localRecordDict[key] = new ConfigInfo(value);
    }

    /// <summary>The bytes of the published file <paramref name="fileName"/>, if this device has a copy. Any thread may call it.</summary>
    public byte[]? Read(string key, string fileName)
    {
        bool isRecord = key == ConfigKeys.ConfigRecordJson;
        string localName = isRecord ? ConfigCenterMgr.RecordJsonFileName : key;
        string path = PathOf(localName);
        if (ReadIfThere(path) is { } own && (own.Length > 0 || !isRecord))
        {
            string place = isRecord ? "" : $"[{path}]";
            Debug.Log($"[ConfigCenterMgr] Read file[{localName}] from PersistentDataPath{place}.");
            return own;
        }

        // The local record may have moved on since the program was built; the built-in copy has not.
        if (_builtInRecord.GetValueOrDefault(key).fileName != fileName) return null;
        string name = isRecord ? key : Path.GetFileNameWithoutExtension(key).ToLowerInvariant();
        if (ReadIfThere(Path.Combine(_builtInFolder, name + BuiltInEnding)) is not { Length: > 0 } builtIn) return null;
        string builtInPlace = isRecord ? "" : $"[{ConfigCenterMgr.ConfigFolderName}/{name}]";
        Debug.Log($"[ConfigCenterMgr] Read file[{localName}] from Resources{builtInPlace}.");
        return builtIn;
    }

    /// <summary>Any thread may call it. False, and logged, when the file could not be written.</summary>
    public bool Write(string localName, byte[] bytes)
    {
        string path = PathOf(localName);
        if (!FileEx.WriteAllBytes(path, bytes)) return false;
        Debug.Log($"[ConfigCenterMgr] Config file has saved to {path}");
        return true;
    }

    public void SaveRecord()
    {
        string path = PathOf(ConfigCenterMgr.ConfigInfoFileName);
        if (FileEx.WriteAllBytes(path, ConfigInfo.Serialize(_localRecordDict)))
            Debug.Log($"[ConfigCenterMgr] Save Config info file to {path}");
    }

    [WarmUp]
    private static void WarmUp() =>
        _ = new Dictionary<string, ConfigInfo>(ConfigInfo.Deserialize(ConfigInfo.Serialize(new() { ["Any.bytes"] = new ConfigInfo("any") })));

    private string PathOf(string localName) => Path.Combine(_folder, localName);

    private static byte[]? ReadIfThere(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllBytes(path) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Debug.LogError($"[ConfigCenterMgr] {error.Message}");
            return null;
        }
    }
}
