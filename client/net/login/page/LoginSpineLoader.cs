using pb;

namespace Tidewarden.Client;

/// <summary>Finds the login page's animation: the packed one, or the one that an earlier game has downloaded for a season.</summary>
public sealed class LoginSpineLoader
{
    public const string BundleNamePrefix = "login_spine_";
    public const string PrefabName = "LoginSpine";

    private const int MostDownloads = 3;

    private readonly string _defaultBundleName;
    private LoginPageFilesConfigAry? _configAry;
    private AssetBundleOperation? _bundleOpertion;

    public LoginSpineLoader()
    {
        _defaultBundleName = Config.PackedAssetBundles.FirstOrDefault(name => name.StartsWith(BundleNamePrefix, StringComparison.Ordinal)) ?? "";
        if (_defaultBundleName == "") Debug.LogError("Can't find login spine in Config.PackedAssetBundles.");
    }

    public Template? SpinePrefab { get; private set; }

    /// <summary>Never one that would have to be downloaded first.</summary>
    public string GetCurrentBundleName()
    {
        string name = Prefs.GetString(PrefsKeys.LoginSpineBundleName);
        string url = Prefs.GetString(PrefsKeys.LoginSpineBundleUrl);
        if (name == "") return _defaultBundleName;
        if (url == "") return name;
        AssetBundleManager.SetUrl(name, url);
        return AssetBundleManager.IsCached(name) ? name : _defaultBundleName;
    }

    public IEnumerator LoadSpine()
    {
        if (GetCurrentBundleName() is not { Length: > 0 } name) yield break;
        AssetBundleOperation load = AssetBundleManager.Load(name);
        _bundleOpertion = load;
        yield return load;
        SpinePrefab = load.Bundle?.Load<Template>(PrefabName);
    }

    /// <summary>A routine: fetches the animation that the table names for this kind of device, for the next login page.</summary>
    public IEnumerator DownloadSpine()
    {
        yield return ConfigCenterMgr.Instance.RequestConfig<LoginPageFilesConfigAry>(ConfigKeys.LoginPageFilesConfig, table => _configAry = table);
        if (_configAry is not { Ary.Count: > 0 }) yield break;
        if (GetAssetBundleNameFromConfig() is not { Length: > 0 } name || name == _defaultBundleName)
        {
            Prefs.DeleteKey(PrefsKeys.LoginSpineBundleName);
            Prefs.DeleteKey(PrefsKeys.LoginSpineBundleUrl);
            yield break;
        }

        // The animation of a season may still be in the cache from an earlier year.
        for (int attempt = 0; attempt < MostDownloads && !AssetBundleManager.IsCached(name); attempt++)
        {
            AssetBundleOperation load = AssetBundleManager.Load(name);
            yield return load;
            AssetBundleManager.Unload(name);
        }

        if (!AssetBundleManager.IsCached(name)) yield break;
        Prefs.SetString(PrefsKeys.LoginSpineBundleName, name);
        Prefs.SetString(PrefsKeys.LoginSpineBundleUrl, AssetBundleManager.GetAssetBundleUrl(name));
    }

    public string? GetAssetBundleNameFromConfig() => _configAry?.Ary.FirstOrDefault(row => row.Device == Global.userData.device)?.File;

    public void UnloadBundle()
    {
        if (_bundleOpertion is not null) AssetBundleManager.Unload(_bundleOpertion.AssetBundleName);
        _bundleOpertion = null;
    }
}
