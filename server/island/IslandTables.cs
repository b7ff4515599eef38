namespace Tidewarden.Server;

/// <summary>The islands' rows, and what they say of prices and rewards.</summary>
internal sealed class IslandTables : Feature
{
    public int LastIsland => (int)Rows.Max(row => row.PlanetId);

    private IList<PlanetConfig> Rows => Tables.Get<PlanetConfigAry>(ConfigKeys.IslandConfig).Ary;

    /// <summary>An island that the table no longer has counts as its last one.</summary>
    public PlanetConfig Row(int island) => Rows.LastOrDefault(row => row.PlanetId == island) ?? Rows.MaxBy(row => row.PlanetId)!;

    /// <summary>All that somebody has built who stands on this island with so many levels.</summary>
    public long Built(int island, int levels) =>
        levels + Enumerable.Range(1, island - 1).Select(Row).Sum(row => row.BuildingNum * row.BuildingLength);

    /// <summary>A coin reward of the first island, as much as it is worth on another.</summary>
    public long Scale(long coins, int island)
    {
        IList<CoefficientConfig> rows = Tables.Get<CoefficientConfigAry>(ConfigKeys.IslandCoefficient).Ary;
        return coins * (rows.FirstOrDefault(row => row.PlanetId == island)?.Coefficient ?? 100) / 100;
    }

    public IEnumerable<Prize> PassReward(int island) => RewardRow(island).Reward.Select(item => Prize.Parse(item.Index, item.Value));

    public IEnumerable<Prize> ShareReward(int island) => RewardRow(island).ShareReward.Select(item => Prize.Parse(item.Index, item.Value));

    /// <summary>What the next level of a building below its highest level costs now.</summary>
    public long Price(PlayerIsland island, int slot)
    {
        IslandBuilding building = island.Buildings[slot];
        return BuildingPrices.Charge(Row(island.Id).ListPrice(slot, building.Level, building.IsDamaged), Discount(island.Id));
    }

    private long Discount(int island)
    {
        long now = Clock.Now;
        PlanetDiscountConfig? running = Tables.Get<PlanetDiscountConfigAry>(ConfigKeys.PlanetDiscountConfig).Ary
            .FirstOrDefault(row => now <= Clock.Parse(row.EndTime) && Clock.Parse(row.StartTime) <= now && row.IsFor(island));
        return (long)(running?.Discount ?? 0);
    }

    private GoPlanetRewardConfig RewardRow(int island) =>
        Tables.Get<GoPlanetRewardConfigAry>(ConfigKeys.PassIslandRewardCfg).Ary.LastOrDefault(row => row.PlanetId == island)
            ?? new GoPlanetRewardConfig();
}
