using System.Globalization;
using pb;

namespace Tidewarden.Wire;

/// <summary>What a building's next level costs, or its repair. The client shows a price before the server charges it.</summary>
public static class BuildingPrices
{
    /// <summary>The table's price for leaving a level; 0 where it has none.</summary>
    public static long ListPrice(this PlanetConfig island, int slot, int level, bool isRepair)
    {
        if (slot < 0 || level < 0 || slot >= island.Price.Count || level >= island.Price[slot].BuildingPrice.Count)
            return 0;
        long price = island.Price[slot].BuildingPrice[level];
        return isRepair && level < island.RepairRateLevel.Count ? price * island.RepairRateLevel[level] / 100 : price;
    }

    /// <summary>The coins to pay for a listed price: less the discount, and rounded down to whole hundreds.</summary>
    /// <param name="discount">Of the sale that is on, in percent.</param>
    public static long Charge(long listPrice, long discount) => listPrice * (100 - discount) / 100 / 100 * 100;

    public static bool IsFor(this PlanetDiscountConfig sale, int island)
    {
        return sale.PlanetIds.Split(',').Any(range =>
        {
            string[] ends = range.Split('-');
            return int.TryParse(ends[0], CultureInfo.InvariantCulture, out int low)
                && int.TryParse(ends.ElementAtOrDefault(1) ?? ends[0], CultureInfo.InvariantCulture, out int high)
                && low <= island && island <= high;
        });
    }
}
