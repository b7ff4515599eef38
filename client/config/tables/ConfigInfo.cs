namespace Tidewarden.Client;

/// <summary>One entry of the local record: which published file the local copy of a key is.</summary>
internal readonly record struct ConfigInfo(string fileName)
{
    public static byte[] Serialize(Dictionary<string, ConfigInfo> record)
    {
        using var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        writer.Write(record.Count);
        foreach ((string key, ConfigInfo info) in record)
        {
            writer.Write(key);
            writer.Write(info.fileName);
        }
        return bytes.ToArray();
    }

    /// <summary>Empty for no bytes, and for damaged ones.</summary>
    public static Dictionary<string, ConfigInfo> Deserialize(byte[]? bytes)
    {
        Dictionary<string, ConfigInfo> record = [];
        if (bytes is not { Length: > 0 }) return record;
        try
        {
            using var reader = new BinaryReader(new MemoryStream(bytes));
            for (int left = reader.ReadInt32(); left > 0; left--)
                record[reader.ReadString()] = new ConfigInfo(reader.ReadString());
            return record;
        }
        catch (Exception error) when (error is IOException or FormatException)
        {
            Debug.LogError("[ConfigCenterMgr] Deserialize local record fail, with exception : " + error.Message);
            return [];
        }
    }
}
