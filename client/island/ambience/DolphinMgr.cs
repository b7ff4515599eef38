namespace Tidewarden.Client;

/// <summary>Now and then sends a few dolphins along one of the lanes round the player's island.</summary>
public sealed class DolphinMgr : Component
{
    private const int LargestGroup = 3;
    private const float SecondsInAGroup = 0.3f;

    private static DolphinMgr? s_mgr;

    [Bound] private DolphinPos[] position = [];
    [Bound] private float _restGap = 10;
    [Bound] private float _distanceGap = 1;

    private GameAssetRequest? _requestMgr, _requestDolphin;
    private ObjectPool? _pool;
    private float _timer, _nextInGroup;

    // The group that is setting out. It is no routine, since the screen at rest makes no garbage.
    private (Vector3 Start, Vector3 End) _way;
    private int _leftInGroup;

    public static bool CanShowDolphin =>
        Global.Camera?.IsAlmostPlayOrIsland == true && !UIPetMgr.Instance.Active && DungeonSceneManager.Instance is null;

    [OnLogin(LoginStep.Dolphins)]
    public static IEnumerator Init()
    {
        if (s_mgr.Alive() is not null) yield break;
        GameAssetRequest manager = GameAssets.LoadAsync<Template>("Dolphin/DolphinMgr");
        GameAssetRequest dolphin = GameAssets.LoadAsync<Template>("Dolphin/Dolphin");
        yield return manager;
        yield return dolphin;
        if (manager.As<Template>() is not { } lanes || dolphin.As<Template>() is not { } figure)
        {
            manager.Unload();
            dolphin.Unload();
            yield break;
        }

        s_mgr = lanes.Instantiate<DolphinMgr>(Global.MainScene);
        s_mgr.Node.Name = nameof(DolphinMgr);
        s_mgr._requestMgr = manager;
        s_mgr._requestDolphin = dolphin;
        s_mgr._pool = new ObjectPool(figure, LargestGroup, autoRecycle: false);
        s_mgr.Run(s_mgr.FillPool());
    }

    protected override void Awake() => _timer = _restGap;

    protected override void Update()
    {
        if (_leftInGroup > 0)
        {
            _nextInGroup -= Time.Delta;
            if (_nextInGroup <= 0) SendDolphin();
        }

        if (!CanShowDolphin) return;
        _timer -= Time.Delta;
        if (_timer > 0) return;
        _timer = _restGap;
        if (position.Length == 0) return;

        DolphinPos lane = Chance.Show.Pick(position);
        Vector3 start = OnSea(lane.startPos);
        Vector3 end = OnSea(lane.endPos);
        _way = Chance.Show.Value < 0.5f ? (start, end) : (end, start);
        _leftInGroup = Chance.Show.Range(1, LargestGroup + 1);
        SendDolphin();
    }

    protected override void OnDestroy()
    {
        _pool?.Destroy();
        _requestMgr?.Unload();
        _requestDolphin?.Unload();
    }

    private static Vector3 OnSea(Vector2 place) => new(place.X, Global.seaPlaneY, place.Y);

    private IEnumerator FillPool()
    {
        Dolphin[] group = [.. Enumerable.Range(0, LargestGroup).Select(_ => Take())];
        yield return null;
        foreach (Dolphin dolphin in group) _pool!.Recycle(dolphin.Node);
    }

    private Dolphin Take()
    {
        Node node = _pool!.Retrive();
        node.SetParent(Node);
        var dolphin = node.Require<Dolphin>();
        dolphin.Init(_pool);
        return dolphin;
    }

    private void SendDolphin()
    {
        _leftInGroup--;
        _nextInGroup = SecondsInAGroup;
        Vector3 offset = Chance.Show.OnSphere() with { Y = 0 } * _distanceGap;
        Take().Swim(_way.Start + offset, _way.End + offset);
    }

    /// <summary>A lane, by the x and z of its ends.</summary>
    public sealed class DolphinPos
    {
        [Bound] public Vector2 startPos;
        [Bound] public Vector2 endPos;
    }
}
