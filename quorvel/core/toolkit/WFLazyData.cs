using System.Collections.Concurrent;

namespace Quorvel;

/// <summary>Values by key, each computed at its first request. For any thread.</summary>
public sealed class WFLazyData
{
    private readonly ConcurrentDictionary<string, object?> _dataCache = new();
    private readonly ConcurrentDictionary<string, Lazy<object?>> _factoryCache = new();

    public void AddLazy<T>(string key, IFactory<T> factory) => AddLazy(key, factory.Create);

    /// <summary>The first factory of a key stays. It runs once at most; a second reader waits for it.</summary>
    public void AddLazy<T>(string key, Func<T> factory)
    {
        if (!_dataCache.ContainsKey(key)) _factoryCache.TryAdd(key, new Lazy<object?>(() => factory()));
    }

    public T? Get<T>(string key, T? defaultValue = default)
    {
        if (_dataCache.TryGetValue(key, out object? value)) return (T?)value;
        return _factoryCache.TryGetValue(key, out Lazy<object?>? lazy) ? (T?)_dataCache.GetOrAdd(key, lazy.Value) : defaultValue;
    }

    public T GetOrCreate<T>(string key, IFactory<T> factory) => GetOrCreate(key, factory.Create);

    /// <summary>Uses this factory, not a registered one.</summary>
    public T GetOrCreate<T>(string key, Func<T> factory) => (T)_dataCache.GetOrAdd(key, _ => factory())!;
}
