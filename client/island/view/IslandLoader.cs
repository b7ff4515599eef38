namespace Tidewarden.Client;

/// <summary>Loads the islands of other players. The one before stays loaded, since it is still sinking while the next one comes.</summary>
public sealed class IslandLoader : Component
{
    private const float RetrySeconds = 1;

    private AssetBundleOperation? _operation;
    private string _lastBundleName = "";

    public static Archive? GetLoadedIsland(int islandId) => AssetBundleManager.GetLoaded(ArchiveOf(islandId));

    public static Archive? GetLoadedIslandUI(int islandId) =>
        AssetBundleManager.GetLoaded(AssetBundleManager.GetIslandAsset(islandId).UIIslandAssetBundleName);

    public static bool IsIslandLoaded(int islandId) => GetLoadedIsland(islandId) is not null;

    public static bool IsIslandUILoaded(int islandId) => GetLoadedIslandUI(islandId) is not null;

    public static bool ShouldShowLoading(int islandId) => !AssetBundleManager.IsCached(ArchiveOf(islandId));

    /// <summary>A routine: ends when the island's archive is loaded, however many attempts that takes.</summary>
    /// <param name="onLoading">Told the progress every frame, if the archive was not in the cache.</param>
    public IEnumerator LoadAsset(int islandId, Action<float>? onLoading)
    {
        string name = ArchiveOf(islandId);
        string previous = _lastBundleName;
        if (_operation is not null && _operation.AssetBundleName != name)
        {
            // Back to the island before: its reference passes to the new load, or it would be unloaded just to be loaded again.
            AssetBundleOperation? again = previous == name ? AssetBundleManager.Load(name) : null;
            UnloadLastBundle();
            _lastBundleName = _operation.AssetBundleName;
            _operation = again;
        }

        // Also when somebody else has it loaded, such as the login page, who may let it go at any moment.
        _operation ??= AssetBundleManager.Load(name);
        bool showLoading = ShouldShowLoading(islandId);

        // The archive is open some frames before its load is done: a model drawn then would make the frame wait for its upload.
        while (_operation is { } load && load.AssetBundleName == name && !(load.IsDone && IsIslandLoaded(islandId)))
        {
            if (showLoading) onLoading?.Invoke(load.Progress);
            bool failed = load.IsDone && !string.IsNullOrEmpty(load.Error);
            yield return failed ? Wait.Seconds(RetrySeconds) : null;
            if (!failed || _operation != load) continue;
            AssetBundleManager.Unload(name);
            _operation = AssetBundleManager.Load(name);
        }
    }

    public void UnloadLastBundle()
    {
        if (_lastBundleName != "") AssetBundleManager.Unload(_lastBundleName);
        _lastBundleName = "";
    }

    public void Unload()
    {
        UnloadLastBundle();
        if (_operation is not null) AssetBundleManager.Unload(_operation.AssetBundleName);
        _operation = null;
    }

    private static string ArchiveOf(int islandId) => AssetBundleManager.GetIslandAsset(islandId).IslandAssetBundleName;
}
