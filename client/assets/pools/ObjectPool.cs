namespace Tidewarden.Client;

/// <summary>Instances of one template or sample, switched off while they wait to be used again.</summary>
public sealed class ObjectPool
{
    private static Node? _sceneHost, _keptHost;

    private readonly List<Node> _list = [];
    private readonly List<Node>? _usingList;
    private readonly string _name;
    private readonly int _size;
    private readonly bool _dontDestoryOnLoad;
    private Func<Node?, bool?, Node>? _make;
    private Node? _shelf;
    private int _instantiatedCount;

    /// <param name="template">Null, from a load that has failed, gives empty nodes: the game goes on without the effect.</param>
    /// <param name="size">The most that wait; any number can be handed out.</param>
    /// <param name="autoRecycle">Whether all are taken back together, by <see cref="Recycle()"/>.</param>
    /// <param name="dontDestoryOnLoad">Whether those that wait outlive the scene.</param>
    public ObjectPool(Template? template, int size, bool autoRecycle, bool dontDestoryOnLoad = false)
        : this(template?.RootName ?? "Missing", size, autoRecycle, dontDestoryOnLoad) =>
        _make = (parent, active) => template?.Instantiate(parent, active) ?? new Node(_name, parent, active ?? true);

    /// <summary>A pool of copies of a node.</summary>
    public ObjectPool(Node sample, int size, bool autoRecycle, bool dontDestoryOnLoad = false)
        : this(sample.Name, size, autoRecycle, dontDestoryOnLoad) => _make = (parent, _) => sample.Copy(parent);

    private ObjectPool(string name, int size, bool autoRecycle, bool dontDestoryOnLoad)
    {
        _name = name;
        _size = size;
        _usingList = autoRecycle ? [] : null;
        _dontDestoryOnLoad = dontDestoryOnLoad;
    }

    public Action<Node>? OnRetrive { get; set; }

    public Action<Node>? OnRecycle { get; set; }

    private Node Shelf
    {
        get
        {
            if (_shelf.Alive() is { } known) return known;
            if (_dontDestoryOnLoad)
            {
                _keptHost = _keptHost.Alive() ?? new Node("UndestoryObjectPool") { KeptAcrossScenes = true };
            }
            else
            {
                _sceneHost = _sceneHost.Alive() ?? new Node(nameof(ObjectPool));
            }
            _shelf = new Node(_name, _dontDestoryOnLoad ? _keptHost : _sceneHost);
            return _shelf;
        }
    }

    /// <summary>A routine: makes waiting instances ahead of need, one a frame.</summary>
    public IEnumerator Instantiate(int count)
    {
        while (_make is not null && _instantiatedCount < Math.Min(count, _size))
        {
            _instantiatedCount++;
            Shelve(_make(Shelf, false));
            yield return null;
        }
    }

    public Node Retrive() => Retrive(out _);

    /// <summary>The instance that has waited longest, switched on; else a new one, without a parent.</summary>
    public Node Retrive(out bool isInstantiate)
    {
        ObjectDisposedException.ThrowIf(_make is null, this);
        _list.RemoveAll(static waiting => waiting.IsDestroyed);
        isInstantiate = _list.Count == 0;
        Node node = isInstantiate ? _make(null, null) : _list[0];
        if (isInstantiate)
        {
            _instantiatedCount++;
        }
        else
        {
            _list.RemoveAt(0);
            node.SetActive(true);
        }

        OnRetrive?.Invoke(node);
        _usingList?.Add(node);
        return node;
    }

    public void Recycle(Node? go)
    {
        if (RecyclesOneByOne()) RecycleInternal(go);
    }

    /// <summary>Takes back all that were handed out.</summary>
    public void Recycle()
    {
        if (_usingList is null)
        {
            Debug.LogError("This pool is't Auto Recycle. Call ObjectPool.Recycle(GameObject).");
            return;
        }
        for (int i = 0; i < _usingList.Count; i++) RecycleInternal(_usingList[i]);
        _usingList.Clear();
    }

    /// <summary>Takes it back as soon as it is switched off, from the next frame on.</summary>
    public void RecycleOnDeactive(Node go)
    {
        if (!RecyclesOneByOne()) return;
        if (_dontDestoryOnLoad) Routines.RunKept(RecycleWhenOff(go));
        else Routines.RunInScene(RecycleWhenOff(go));
    }

    public void Destroy()
    {
        foreach (Node node in _list.Concat(_usingList ?? [])) node.Alive()?.Destroy();
        _list.Clear();
        _usingList?.Clear();
        _shelf.Alive()?.Destroy();
        _make = null;
        OnRetrive = null;
        OnRecycle = null;
    }

    private bool RecyclesOneByOne()
    {
        if (_usingList is not null) Debug.LogError("This pool is Auto Recycle. Call ObjectPool.Recycle().");
        return _usingList is null;
    }

    private IEnumerator RecycleWhenOff(Node go)
    {
        do
        {
            yield return null;
        }
        while (go is { IsDestroyed: false, Active: true });
        RecycleInternal(go);
    }

    private void RecycleInternal(Node? go)
    {
        // Listed twice, it would be handed to two users.
        if (go.Alive() is not { } node || _list.Contains(node)) return;
        OnRecycle?.Invoke(node);
        if (_make is null || _list.Count >= _size) node.Destroy();
        else Shelve(node);
    }

    private void Shelve(Node node)
    {
        _list.Add(node);
        node.SetActive(false);
        node.SetParent(Shelf);
    }
}
