using pb;

namespace Tidewarden.Client;

/// <summary>The table of sectors, a row for each level of the wheel.</summary>
public sealed class WheelConfigObject
{
    private readonly Dictionary<int, IList<ZhuanPanShowItem>> _configDict = [];

    /// <summary>False while the table is missing or empty.</summary>
    public bool SetupConfig()
    {
        if (_configDict.Count > 0) return true;
        if (ConfigCenterMgr.Instance?.GetConfig<ZhuanPanShowConfigAry>(ConfigKeys.WheelConfig) is not { } table) return false;
        foreach (ZhuanPanShowConfig row in table.Ary) _configDict[(int)row.PlanetId] = row.Rand;
        return _configDict.Count > 0;
    }

    /// <summary>New items for a level, which is the number of islands that the player has reached; none when the table lacks it.</summary>
    public WheelItem[] GetWheelItems(int unlockHandbookNum, Action? onGetFail = null)
    {
        if (!SetupConfig() || !_configDict.TryGetValue(unlockHandbookNum, out IList<ZhuanPanShowItem>? sectors))
        {
            onGetFail?.Invoke();
            return [];
        }

        WheelItem[] items = [.. sectors.Select((sector, i) => new WheelItem(i + 1, sector.Key, ValueOf(sector)))];
        WheelItem.SetupItemsOrder(items.Where(item => item.type == WheelItemType.Money));
        return items;
    }

    private static long ValueOf(ZhuanPanShowItem sector) =>
        sector.Key == WheelItemType.Destiny ? WheelDestinyMgr.Instance.GetCurrentValueOnWheel() : sector.Value;
}
