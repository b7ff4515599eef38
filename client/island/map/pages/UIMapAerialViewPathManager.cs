namespace Tidewarden.Client;

/// <summary>Lays the dotted trails along the islands' curves, and shows those that the player has sailed.</summary>
public sealed class UIMapAerialViewPathManager : Component
{
    /// <summary>In points.</summary>
    private const float DotDistance = 19;

    /// <summary>They take turns along a trail.</summary>
    [Bound] private Node[] _dotTemplates = [];

    private readonly Dictionary<int, Node> _dicIslandPaths = [];

    public void GenerateAllIslandPath(IReadOnlyDictionary<int, Node> islandThemeDic)
    {
        foreach (UIMapAerialViewIslandsGroup group in MapDataManager.Instance.IslandsGroupList)
            group.IterateIslandDoAction(island => GenerateIslandPath(island, islandThemeDic[group.SceneId]));
        SetMaxIslandId(MapDataManager.Instance.CurrentIslandId);
    }

    public void GenerateIslandPath(UIMapAerialViewIsland? island, Node rootContainer)
    {
        if (_dotTemplates.Length == 0 || island?.BezierCurveForPathGen is not { } curve || _dicIslandPaths.ContainsKey(island.IslandId)) return;
        var trail = new Node($"PathNode#{island.IslandId}");
        _dicIslandPaths[island.IslandId] = trail;
        trail.EnsureRect();
        MapUtil.ResetParentAndTransformToRaw(trail, rootContainer.Require<UIMapAerialViewThemeRes>().PathNode);

        int count = Math.Max(1, (int)(curve.length / trail.WorldScale.X / DotDistance));
        for (int i = 0; i < count; i++)
        {
            Node dot = _dotTemplates[i % _dotTemplates.Length].Copy(trail);
            Vector3 way = curve.GetPointAt((i + 0.6f) / count) - curve.GetPointAt((i + 0.4f) / count);
            dot.Position = curve.GetPointAt((i + 0.5f) / count);
            dot.LocalEuler = new Vector3(0, 0, float.RadiansToDegrees(MathF.Atan(way.Y / way.X)) + 90);
            dot.SetActive(true);
        }
    }

    public void SetMaxIslandId(int maxIslandId)
    {
        foreach ((int islandId, Node trail) in _dicIslandPaths) trail.SetActive(islandId <= maxIslandId);
    }

    protected override void Awake() => Array.ForEach(_dotTemplates, static dot => dot.SetActive(false));

    protected override void OnDestroy() => MapDataManager.Instance.IslandsGroupList.Clear();
}
