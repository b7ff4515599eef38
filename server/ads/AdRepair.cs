using System.Globalization;

namespace Tidewarden.Server;

/// <summary>
/// Pays a share of what one damaged building costs to repair, once for each damage. The client names the coins, and they must be such a share.
/// </summary>
internal sealed class AdRepair : Feature, IAdScene
{
    private const string Scene = "repairBuild";

    public IEnumerable<string> AdScenes => [Scene];

    public ZALT_ERR Pay(AdClaim claim)
    {
        PlayerIsland island = claim.Player.Island;
        long percent = claim.Prizes.Sum(prize => prize.Amount);
        if (!long.TryParse(claim.Param, NumberStyles.None, CultureInfo.InvariantCulture, out long coins))
            return ZALT_ERR.EParamVerify;
        bool Fits(IslandBuilding site, int slot) =>
            site is { IsDamaged: true, IsRepairPaid: false } && ShareOf(Get<IslandTables>().Price(island, slot), percent) == coins;
        if (island.Buildings.Where(Fits).FirstOrDefault() is not { } building) return ZALT_ERR.EParamVerify;
        building.IsRepairPaid = true;
        claim.Prizes.Clear();
        claim.Prizes.Add(new Prize(Prop.Money, coins));
        return ZALT_ERR.Init;
    }

    // In the client's own precision, or large prices would not agree.
    private static long ShareOf(long price, long percent) => (long)(percent / 100f * price);
}
