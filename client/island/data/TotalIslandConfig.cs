namespace Tidewarden.Client;

/// <summary>The tables of all islands.</summary>
public sealed class TotalIslandConfig
{
    /// <summary>The set of easier rows that the server has put this player into; 0 for none.</summary>
    public int dynamicConfigId;

    private readonly Dictionary<int, IslandConfigObject> _islandConfigDict = [];
    private readonly Dictionary<int, IslandConfigObject> _dynamicConfigDict = [];

    public int MaxPlanetConfId { get; internal set; }

    public int MinPlanetConfId { get; internal set; }

    public int BuildingNum => GetIslandConfig(MinPlanetConfId)?.BuildingNum ?? 0;

    /// <summary>A routine. The islands' rows are there after its first step; the coefficients come later.</summary>
    public IEnumerator Init()
    {
        SetupConfig();
        SetupDynamicConfig();
        yield return ConfigCenterMgr.Instance.RequestConfig<pb.CoefficientConfigAry>(ConfigKeys.IslandCoefficient, null, static () => { });
    }

    public void SetupConfig()
    {
        _islandConfigDict.Clear();
        foreach (pb.PlanetConfig row in ConfigCenterMgr.Instance.GetConfig<pb.PlanetConfigAry>(ConfigKeys.IslandConfig)?.Ary ?? [])
            _islandConfigDict[(int)row.PlanetId] = new IslandConfigObject(row);
        MinPlanetConfId = _islandConfigDict.Keys.DefaultIfEmpty(int.MaxValue).Min();
        MaxPlanetConfId = _islandConfigDict.Keys.DefaultIfEmpty(0).Max();
    }

    public void SetupDynamicConfig()
    {
        if (Loaded<pb.PlanetNewbieConfigAry>(ConfigKeys.IslandDynamicConfig) is not { } table) return;
        foreach (pb.PlanetConfig row in table.Ary.Where(row => row.CfgId == dynamicConfigId))
            _dynamicConfigDict[(int)row.PlanetId] = new IslandConfigObject(row);
    }

    /// <summary>An island without a row counts as the last one. Null only when there are no rows at all.</summary>
    public IslandConfigObject? GetIslandConfig(int islandID)
    {
        if (dynamicConfigId >= 1 && _dynamicConfigDict.TryGetValue(islandID, out IslandConfigObject? config))
            return config;
        if (_islandConfigDict.TryGetValue(islandID, out config)) return config;
        Debug.LogError("No config for islandID : " + islandID);
        return MaxPlanetConfId < 1 ? null : _islandConfigDict[MaxPlanetConfId];
    }

    /// <summary>What coin rewards are multiplied by on an island; 0 when that is not known.</summary>
    public float GetCoefficient(int islandId)
    {
        if (Loaded<pb.CoefficientConfigAry>(ConfigKeys.IslandCoefficient) is not { } table)
        {
            Debug.LogWarning("No island coeffiecient config");
            return 0;
        }

        if (table.Ary.FirstOrDefault(row => row.PlanetId == islandId) is { } found) return found.Coefficient / 100f;
        Debug.LogWarning("No island coeffiecient config for islandId = " + islandId);
        return 0;
    }

    internal static T? Loaded<T>(string key) where T : class =>
        ConfigCenterMgr.Instance is { } tables && tables.IsConfigLoaded(key) ? tables.GetConfig<T>(key) : null;

    [OnLogin(LoginStep.ChooseConfigs)]
    internal static void ChooseSet(JsonNode? reply)
    {
        int set = reply.GetJson("planet").GetInt("cfgId");
        Global.islandConfigs.dynamicConfigId = set;
        if (set != 0) ConfigCenterMgr.Instance.dynamicPreLoadConfigSet.Add(ConfigKeys.IslandDynamicConfig);
    }

    [OnLogin(LoginStep.IslandConfigs)]
    internal static IEnumerator Load() => Global.islandConfigs.Init();
}
