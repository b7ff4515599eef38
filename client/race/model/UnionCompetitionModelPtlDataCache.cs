using Google.Protobuf;

namespace Tidewarden.Client;

/// <summary>Notifications that have come before the model could take them.</summary>
internal sealed class UnionCompetitionModelPtlDataCache
{
    private readonly Queue<UnionCompetitionModelPtlDataCacheItem> _listPtlCache = [];

    public void AddPtlToCache(IMessage? msg, Action<IMessage>? handler) => _listPtlCache.Enqueue(new(msg, handler));

    /// <summary>In the order of their arrival. A handler may end the visit, and with it the rest.</summary>
    public void DoCallbackHandlerAndClear()
    {
        while (_listPtlCache.TryDequeue(out UnionCompetitionModelPtlDataCacheItem item)) Log.Guard(item.Callback);
    }

    public void Dispose() => _listPtlCache.Clear();
}

internal readonly record struct UnionCompetitionModelPtlDataCacheItem(IMessage? msg, Action<IMessage>? handler)
{
    public void Callback()
    {
        if (msg is not null) handler?.Invoke(msg);
    }
}
