using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>The ways that are open for one type of share or quiet message.</summary>
public sealed class PlatformSocialSwitchConfig(ShareSwitchConfig? row)
{
    public static readonly PlatformSocialSwitchConfig Empty = new(null);

    private static readonly ShareWay[] WaysInOrder = [ShareWay.Dialogue, ShareWay.ShareAll, ShareWay.ShareLocal];

    /// <summary>The offer starts switched on: the box ticked, all friends chosen.</summary>
    public bool IsDefaultSelect => row?.DefaultSelect == 1;

    public bool IsRewardEnable => row?.CanReward == 1;

    /// <summary>The device's own sheet does not count for <see cref="ShareWay.Either"/>: it is no reason to offer a share.</summary>
    public bool IsShareEnable(ShareWay way)
    {
        if (row is null || way == ShareWay.None || Global.islandData.islandId < row.OpenIslandId) return false;
        return way == ShareWay.Either
            ? IsShareEnable(ShareWay.Dialogue) || IsShareEnable(ShareWay.ShareAll)
            : row.Way.Split('|').Contains(((int)way).ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>The open ways among those that are wanted, the best first.</summary>
    public IEnumerable<ShareWay> OpenWays(ShareWay wanted = ShareWay.Either) =>
        WaysInOrder.Where(way => (wanted == ShareWay.Either || way == wanted) && IsShareEnable(way));
}
