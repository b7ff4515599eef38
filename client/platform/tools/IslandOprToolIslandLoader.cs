namespace Tidewarden.Client;

/// <summary>Builds an island for the island tool, straight from its archive: no player and no table is needed.</summary>
public sealed class IslandOprToolIslandLoader : Component
{
    private const string Effects = "Sync/Sync_Island/";

    [Bound] private Node _root = null!;

    private readonly List<Node> _currentObjects = [];
    private readonly Dictionary<int, Node> _dictShovel = [];
    private Routine? _loading;

    /// <summary>0 before the first.</summary>
    public int IslandId { get; private set; }

    /// <summary>Of the island as it stands.</summary>
    public IEnumerable<Mesh> Meshes => _root.AllBelow<MeshRenderer>().Select(renderer => renderer.Mesh).OfType<Mesh>();

    /// <summary>The names of what an island's archive lacks: templates, and lists of positions that are too short.</summary>
    public static IEnumerable<string> Gaps(Archive island)
    {
        IEnumerable<string> buildings =
            from slot in Enumerable.Range(0, Island.BuildingCount)
            from level in Enumerable.Range(1, UIIslandOprPanelBuildingItem.TopLevel)
            from state in (IslandBuildingStatus[])[IslandBuildingStatus.Undamage, IslandBuildingStatus.Damaged]
            select Island.GetBuildingName(slot, level, state);
        IslandConfig config = island.Load<IslandConfig>("Config") ?? new IslandConfig();
        (string Name, int Count)[] places =
        [
            (nameof(config.destory), config.destory.Count),
            (nameof(config.damage), config.damage.Count),
            (nameof(config.bomb), config.bomb.Count),
            (nameof(config.build), config.build.Count),
            (nameof(config.attackSelect), config.attackSelect.Count),
        ];
        return buildings.Prepend("Land").Where(name => !island.Contains(name))
            .Concat(places.Where(list => list.Count < Island.BuildingCount).Select(list => list.Name));
    }

    public static Vector3 GetDamageConfig(IslandConfig? config, int islandId, int buildingIndex) =>
        config?.damage.ElementAtOrDefault(buildingIndex) ?? Vector3.Zero;

    public static SerializableTransform? GetDestroyConfig(IslandConfig? config, int islandId, int buildingIndex) =>
        config?.destory.ElementAtOrDefault(buildingIndex) is { } place && place.scale != Vector3.Zero ? place : null;

    /// <summary>Makes the land and the buildings below the root. A level of 0, or no state, leaves a site empty.</summary>
    public static List<Node> Build(Archive island, int islandId, Node root, IReadOnlyList<int> levels, IReadOnlyList<IslandBuildingStatus> states)
    {
        List<Node?> made = [island.Load<Template>("Land")?.Instantiate(root)];
        IslandConfig? config = island.Load<IslandConfig>("Config");
        foreach ((int slot, IslandBuildingStatus state) in states.Index())
        {
            if (state == IslandBuildingStatus.Destroy)
            {
                if (GetDestroyConfig(config, islandId, slot) is not { } place || Effect("BuildingDestory") is not { } ruin) continue;
                (ruin.LocalPosition, ruin.LocalEuler, ruin.LocalScale) = place;
            }
            else if (state != IslandBuildingStatus.None && levels[slot] > 0)
            {
                int level = Math.Min(levels[slot], UIIslandOprPanelBuildingItem.TopLevel);
                made.Add(island.Load<Template>(Island.GetBuildingName(slot, level, state))?.Instantiate(root));
                if (state == IslandBuildingStatus.Damaged)
                    Effect("BuildingDamage")?.LocalPosition = GetDamageConfig(config, islandId, slot);
            }
        }

        root.SetBranchLayer(root.Layer);
        return [.. made.OfType<Node>()];

        Node? Effect(string name)
        {
            made.Add(GameAssets.Load<Template>(Effects + name)?.Instantiate(root));
            GameAssets.Unload(Effects + name);
            return made[^1];
        }
    }

    /// <summary>A routine. The archive is only borrowed: what is made from it keeps its meshes.</summary>
    public static IEnumerator WithIsland(int islandId, Action<Archive> use)
    {
        AssetBundleOperation load = AssetBundleManager.Load(ArchiveOf(islandId));
        try
        {
            yield return load;
            if (load.Bundle is { } island) use(island);
        }
        finally
        {
            AssetBundleManager.Unload(load.AssetBundleName);
        }
    }

    public static bool IsIsland(int islandId) => AssetBundleManager.Names.Contains(ArchiveOf(islandId));

    /// <summary>Shows an island; for an id that is no island, the last one again. The old one stays until the new one has loaded.</summary>
    public void Load(int islandId, List<int> levels, List<IslandBuildingStatus> states)
    {
        if (!IsIsland(islandId)) islandId = IslandId;
        if (islandId == 0) return;
        if (islandId != IslandId) CleanShovel();
        IslandId = islandId;
        _loading?.Stop();
        _loading = Run(WithIsland(islandId, island =>
        {
            foreach (Node old in _currentObjects) old.DestroyNow();
            _currentObjects.Clear();
            _currentObjects.AddRange(Build(island, islandId, _root, levels, states));
        }));
    }

    /// <summary>The tool shows no shovel markers.</summary>
    public void SetShovel(int index, bool isOn)
    {
    }

    private static string ArchiveOf(int islandId) => new IslandAsset(islandId).IslandAssetBundleName;

    private void CleanShovel()
    {
        foreach (Node marker in _dictShovel.Values) marker.SetActive(false);
    }
}

/// <summary>Marks the node below which the tool builds its island, and from which the places of the island's position set are measured.</summary>
public sealed class IslandConfigSaver : Component;

/// <summary>Marks the part of a tool that shows the island alone.</summary>
public sealed class CaptureIslandPanel : Component;
