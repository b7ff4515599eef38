namespace Tidewarden.Client;

/// <summary>Has the islands ahead fetched before the player reaches them.</summary>
public static class IslandPreDownload
{
    private const int MaxForceDownloadIslandId = 6, MaxDownloadIslandInOnce = 3, MinDownloadIslandPerDay = 5;

    extension(GameGeneralMiniLogicMgr manager)
    {
        public void PreDownloadIslandAsset()
        {
            int count = UserPrefs.GetInt(UserPrefsKeys.PreDownloadIslandCountToday);
            List<int> islands = Choose(Global.islandData.islandId, Global.userData.maxIslandId, count,
                static id => AssetBundleManager.NeedDownload(AssetBundleManager.GetIslandAsset(id).IslandAssetBundleName));
            foreach (int id in islands)
            {
                IslandAsset asset = AssetBundleManager.GetIslandAsset(id);
                foreach (string archive in (string[])[asset.IslandAssetBundleName, asset.UIIslandAssetBundleName])
                    PreDownloadMgr.Instance.Insert(new PreDownloadMgr.UnitermInfo_Bundle(id, PreDownloadMgr.BusinessType.Island, archive));
            }

            UserPrefs.SetInt(UserPrefsKeys.PreDownloadIslandCountToday, count + islands.Count);
        }
    }

    /// <summary>The islands to fetch now, from the next one on and round to the first. No limit holds for the next and the early ones.</summary>
    /// <param name="count">How many have been fetched ahead so far.</param>
    internal static List<int> Choose(int current, int islandCount, int count, Func<int, bool> needsDownload)
    {
        List<int> queued = [];
        int budget = Math.Max(MinDownloadIslandPerDay, current);
        for (int step = 0; step < islandCount; step++)
        {
            int id = (current + step) % islandCount + 1;
            bool hasEnough = count + queued.Count >= budget || queued.Count >= MaxDownloadIslandInOnce;
            if (hasEnough && id > MaxForceDownloadIslandId && id != current + 1) break;
            if (needsDownload(id)) queued.Add(id);
        }

        return queued;
    }

    [OnLogin(LoginStep.PreDownloadIslands)]
    private static void AtGameStart() => GameGeneralMiniLogicMgr.Instance.PreDownloadIslandAsset();
}
