using Google.Protobuf;

namespace Tidewarden.Client;

/// <summary>The server's notifications on their way to the model. None is lost: while the model cannot take them, they wait.</summary>
internal sealed class RaceNotices(TcpCommunicationChannel channel)
{
    private readonly UnionCompetitionModelPtlDataCache _ptlDataCache = new();
    private readonly List<(uint CmdId, Action<IMessage?> Listener)> _listeners = [];
    private bool _ptlReceiveReady;
    private bool _isRestoring;

    /// <summary>True while the race's state is being restored. Notifications wait then too, or that older state would replace theirs.</summary>
    public bool IsRestoring
    {
        set
        {
            _isRestoring = value;
            CheckPtlCache();
        }
    }

    public void On<T>(Action<T> handler) where T : class, IMessage, new()
    {
        AtOnce<T>(message =>
        {
            if (_ptlReceiveReady && !_isRestoring) Handle(message, handler);
            else _ptlDataCache.AddPtlToCache(message, cached => Handle(cached, handler));
        });
    }

    /// <summary>Registers a listener for notifications that never wait.</summary>
    public void AtOnce<T>(Action<IMessage?> listener) where T : IMessage, new()
    {
        uint cmdId = PbMsgToCmdIdMapper.GetRecvMsgCmdId(new T());
        _listeners.Add((cmdId, listener));
        channel.AddMsgListener(cmdId, listener);
    }

    /// <summary>To be called when the model can take notifications: those that wait are then delivered.</summary>
    public void SetReady()
    {
        _ptlReceiveReady = true;
        CheckPtlCache();
    }

    public void RemoveNotifyListeners()
    {
        foreach ((uint cmdId, Action<IMessage?> listener) in _listeners) channel.RemoveMsgListener(cmdId, listener);
        _listeners.Clear();
        _ptlDataCache.Dispose();
    }

    private static void Handle<T>(IMessage? message, Action<T> handler)
    {
        if (message is T notify) handler(notify);
        else Debug.LogError($"Handle{typeof(T).Name},", "notify=null");
    }

    private void CheckPtlCache()
    {
        if (_ptlReceiveReady && !_isRestoring) _ptlDataCache.DoCallbackHandlerAndClear();
    }
}
