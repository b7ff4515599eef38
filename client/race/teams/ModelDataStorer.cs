namespace Tidewarden.Client;

/// <summary>A record of the race, on which a view may park things of its own.</summary>
public abstract class ModelDataStorer
{
    private Dictionary<string, object?>? _dataDictionary;

    public void StoreData(string key, object? data)
    {
        _dataDictionary ??= [];
        _dataDictionary[key] = data;
    }

    public object? RetrieveData(string key) => _dataDictionary?.GetValueOrDefault(key);
}
