namespace Tidewarden.Client;

/// <summary>Brings sky, sea, clouds and the pier into the main scene.</summary>
public sealed class MainSceneLoader : Component
{
    private GameAssetRequest? _request;

    /// <summary>Null until it has loaded.</summary>
    public Node? go { get; private set; }

    public IEnumerator Initialize()
    {
        if (go is not null) yield break;
        yield return _request ??= GameAssets.LoadAsync<Template>("Common/Scene/MainScene");
        go ??= _request.As<Template>()?.Instantiate(Node);
        Enabled = go is null;
    }

    protected override void OnDestroy() => _request?.Unload();
}
