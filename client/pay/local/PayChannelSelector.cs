using static Tidewarden.Client.LocalPayManager;

namespace Tidewarden.Client;

/// <summary>What the two channel selectors share: they are made inside another window, and follow the current channel.</summary>
public abstract class PayChannelSelector : Component
{
    private readonly Listeners _listeners = new();
    private GameAssetRequest? _request;

    protected static LocalChannels Channels => ProductMgr.Instance.Channels;

    protected static IEnumerator Create<T>(string path, Node parent, int siblingIndex, Action<T> setUp, Action<CreateStatus>? callback)
        where T : PayChannelSelector
    {
        callback?.Invoke(CreateStatus.Creating);
        GameAssetRequest request = GameAssets.LoadAsync<Template>(path);
        T? made = null;
        try
        {
            yield return request;
            if (parent.IsDestroyed) yield break;
            made = request.As<Template>()?.Instantiate<T>(parent);
            if (made is null) yield break;
            made._request = request;
            made.Node.SiblingIndex = siblingIndex;
            setUp(made);
            if (made.IsRunning) made.ShowCurrent();
        }
        finally
        {
            if (made is null) request.Unload();
            callback?.Invoke(made is null ? CreateStatus.NotCreated : CreateStatus.Created);
        }
    }

    protected abstract void ShowCurrent();

    protected override void OnEnable()
    {
        _listeners.On(EventNames.LocalPaymentChannelChange, ShowCurrent);
        if (_request is not null) ShowCurrent();
    }

    protected override void OnDisable() => _listeners.Clear();

    protected override void OnDestroy() => _request?.Unload();
}
