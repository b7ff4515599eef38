namespace Tidewarden.Server;

/// <summary>
/// Records that belong to no one player (a union, a dungeon, a season), by their <see cref="SavedAttribute"/> and a key.
/// Like players, those that were asked for are saved when the transaction ends.
/// </summary>
internal sealed class SharedStore(Database database)
{
    private readonly Dictionary<(string Kind, string Key), (object Record, byte[]? Saved)> _open = [];

    public T? Find<T>(string key) where T : class
    {
        string kind = Records.NameOf<T>();
        if (_open.TryGetValue((kind, key), out var open)) return (T)open.Record;
        if (database.Bytes("SELECT record FROM shared WHERE kind = $1 AND key = $2", kind, key) is not { } saved) return null;
        var record = Records.Read<T>(saved);
        _open[(kind, key)] = (record, saved);
        return record;
    }

    /// <summary>Makes the record if there is none. One of which there is only one needs no key.</summary>
    public T Get<T>(string key = "") where T : class, new()
    {
        if (Find<T>(key) is { } found) return found;
        var record = new T();
        database.Run("INSERT INTO shared VALUES ($1, $2, '{}')", Records.NameOf<T>(), key);
        _open[(Records.NameOf<T>(), key)] = (record, null);
        return record;
    }

    /// <summary>The same for what holds for one day or one run: with each new number it begins anew.</summary>
    public T Get<T>(string key, int period, Action<T>? begin = null) where T : class, IPeriod, new()
    {
        var last = Get<T>(key);
        if (last.Period == period) return last;
        var record = new T { Period = period };
        _open[(Records.NameOf<T>(), key)] = (record, _open[(Records.NameOf<T>(), key)].Saved);
        begin?.Invoke(record);
        return record;
    }

    public List<string> Keys<T>() =>
        database.Rows("SELECT key FROM shared WHERE kind = $1 ORDER BY key", row => row.Text(0), Records.NameOf<T>());

    public void Remove<T>(string key)
    {
        _open.Remove((Records.NameOf<T>(), key));
        database.Run("DELETE FROM shared WHERE kind = $1 AND key = $2", Records.NameOf<T>(), key);
    }

    public void Save()
    {
        foreach (((string kind, string key), (object record, byte[]? saved)) in _open)
        {
            byte[] json = Records.Write(record);
            if (json.AsSpan().SequenceEqual(saved)) continue;
            database.Run("UPDATE shared SET record = CAST($3 AS TEXT) WHERE kind = $1 AND key = $2", kind, key, json);
        }

        _open.Clear();
    }

    public void Forget() => _open.Clear();
}
