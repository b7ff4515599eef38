namespace Tidewarden.Client;

/// <summary>Stands for an object that is loaded only when it is first shown, and remembers what was set on it until then.</summary>
public sealed class GameObjectProxy(string path)
{
    private GameAssetRequest? _request;
    private Routine? _loading;
    private Vector3? _position, _eulerAngles;
    private Node? _parent;
    private bool _worldPositionStays;
    private bool _active;

    /// <summary>Null until it has loaded.</summary>
    public Node? gameObject { get; private set; }

    public bool activeSelf => gameObject?.Active ?? _active;

    public Vector3 position
    {
        set
        {
            _position = value;
            gameObject?.Position = value;
        }
    }

    public Vector3 eulerAngles
    {
        set
        {
            _eulerAngles = value;
            gameObject?.Euler = value;
        }
    }

    public void SetActive(bool value)
    {
        _active = value;
        if (gameObject is not null) gameObject.SetActive(value);
        else if (value) Load();
    }

    /// <param name="worldPositionStays">False takes a position and angles that were set before as relative to the parent.</param>
    public void SetParent(Node? parent, bool worldPositionStays = true)
    {
        if (gameObject is not null)
        {
            gameObject.SetParent(parent, worldPositionStays);
            return;
        }

        _parent = parent;
        _worldPositionStays = worldPositionStays;
        if (worldPositionStays || parent is null) return;
        if (_position is { } local) _position = parent.ToWorld(local);
        if (_eulerAngles is { } angles) _eulerAngles = Vector3.TransformNormal(angles, parent.LocalToWorld);
    }

    public void Load()
    {
        if (gameObject is not null || _request is not null) return;
        _request = GameAssets.LoadAsync<Template>(path);
        _loading = CoroutineProxy.Start(Make(_request));
    }

    /// <summary>A routine: ends when the object is there or has failed to load.</summary>
    public IEnumerator WaitforForLoad()
    {
        Load();
        yield return _loading;
    }

    public void Destroy()
    {
        _loading?.Stop();
        gameObject.Alive()?.Destroy();
        _request?.Unload();
        gameObject = null;
        _request = null;
        _parent = null;
    }

    private IEnumerator Make(GameAssetRequest request)
    {
        yield return request;
        if (request.As<Template>() is not { } template)
        {
            Debug.LogError("Load assets failed. Path:" + path);
            yield break;
        }

        Node made = template.Instantiate(active: false);
        gameObject = made;
        if (_parent.Alive() is { } parent) made.SetParent(parent, _worldPositionStays);
        if (_position is { } place) made.Position = place;
        if (_eulerAngles is { } angles) made.Euler = angles;
        made.SetActive(_active);
    }
}
