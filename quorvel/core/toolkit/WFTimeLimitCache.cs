namespace Quorvel;

/// <summary>Values by key that expire a fixed time after they were set. Nothing sweeps expired ones. For any thread.</summary>
public sealed class WFTimeLimitCache<K, V>(long periodOfValidityMS) where K : notnull where V : class
{
    private readonly Dictionary<K, WFTimeLimitData<V>> _cache = [];

    public V? GetOrAdd(K key, Func<K, V?> valueFactory)
    {
        lock (_cache) return TryGetValue(key, out V? value) ? value : Set(key, valueFactory(key)).data;
    }

    public V? AddOrUpdate(K key, Func<K, V?> addValueFactory, Func<K, V?, V?> updateValueFactory)
    {
        lock (_cache)
            return Set(key, TryGetValue(key, out V? value) ? updateValueFactory(key, value) : addValueFactory(key)).data;
    }

    public bool TryAdd(K key, Func<K, V?> valueFactory)
    {
        lock (_cache)
        {
            if (ContainsKey(key)) return false;
            Set(key, valueFactory(key));
            return true;
        }
    }

    /// <summary>Replaces a live value that is <paramref name="oldValue"/> itself. If that is null, a key without any entry is added.</summary>
    public bool TryUpdate(K key, V? oldValue, V? newValue)
    {
        lock (_cache)
        {
            bool matches = _cache.ContainsKey(key) ? TryGetValue(key, out V? value) && ReferenceEquals(value, oldValue) : oldValue is null;
            if (matches) Set(key, newValue);
            return matches;
        }
    }

    public void SetValue(K key, V? data)
    {
        lock (_cache) Set(key, data);
    }

    public V? GetValue(K key) => TryGetValue(key, out V? value) ? value : null;

    public bool TryGetValue(K key, out V? data)
    {
        data = null;
        lock (_cache) return _cache.TryGetValue(key, out WFTimeLimitData<V>? entry) && entry.TryRead(out data);
    }

    public bool ContainsKey(K key) => TryGetValue(key, out _);

    /// <summary>Removes an expired entry too, but then answers false.</summary>
    public bool TryRemove(K key, out V? oldValue)
    {
        oldValue = null;
        lock (_cache) return _cache.Remove(key, out WFTimeLimitData<V>? entry) && entry.TryRead(out oldValue);
    }

    public void Remove(K key) => TryRemove(key, out _);

    public void Clear()
    {
        lock (_cache) _cache.Clear();
    }

    private WFTimeLimitData<V> Set(K key, V? value) => _cache[key] = new WFTimeLimitData<V>(value, periodOfValidityMS);
}
