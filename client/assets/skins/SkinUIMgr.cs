using pb;

namespace Tidewarden.Client;

/// <summary>
/// Lets an event change the look of its windows without a new program: a skin is a published archive whose assets take the place of
/// those with the same last name.
/// </summary>
public sealed class SkinUIMgr : ComponentSingleton<SkinUIMgr>
{
    private readonly Dictionary<string, Archive> _skinUIAssetBundle = [];
    private readonly Listeners _listeners = new();

    public SkinUIConfigData Data { get; } = new();

    public string GetSkinName(string skinKey) => Data.GetSkinName(skinKey);

    public Archive? GetSkinUIBundle(string skinName) => _skinUIAssetBundle.GetValueOrDefault(skinName);

    public Sprite? GetSprite(string key, string spriteName) => LoadResourceFromAB<Sprite>(key, spriteName);

    public Template? GetPrefab(string key, string objectName) => LoadResourceFromAB<Template>(key, objectName);

    public SkeletonData? GetSkeletonDataAsset(string key, string assetName) => LoadResourceFromAB<SkeletonData>(key, assetName);

    /// <summary>Null unless the key's skin has arrived and has the asset. Only the last part of the name counts.</summary>
    public T? LoadResourceFromAB<T>(string key, string assetName) where T : class =>
        GetSkinUIBundle(GetSkinName(key))?.Load<T>(assetName[(assetName.LastIndexOf('/') + 1)..]);

    public void SetActSkinNameCfg(string actName, string skinId) => Data.SetActSkinId(actName, skinId);

    public void GetConfig() =>
        Run(ConfigCenterMgr.Instance.RequestConfig<CommonSkinKeyNameConfigAry>(ConfigKeys.CommonSkinKeyNameConfig, Data.ParseConfig));

    /// <summary>Has the key's skin fetched in the background.</summary>
    public void PreDownloadSkinBundle(string skinKey)
    {
        if (MissingSkinOf(skinKey) is not { } name) return;
        var item = new PreDownloadMgr.UnitermInfo_Bundle(skinKey, PreDownloadMgr.BusinessType.SkinUI, name);
        item.SetupBusinessStoreHandler((_, archive) => OnDownloadSkinBundleSuccess(skinKey, archive));
        PreDownloadMgr.Instance.Insert(item);
    }

    /// <summary>A routine: fetches the key's skin now. A failure leaves the usual look.</summary>
    public IEnumerator DownloadSkinUIBundle(string skinKey)
    {
        if (MissingSkinOf(skinKey) is not { } name) yield break;
        AssetBundleOperation load = AssetBundleManager.Load(name);
        yield return load;
        if (load.Bundle is { } archive)
        {
            OnDownloadSkinBundleSuccess(skinKey, archive);
            yield break;
        }

        Debug.LogError(load.Error);
        AssetBundleManager.Unload(name);
    }

    /// <summary>Keeps the archive for the rest of the run, and tells what is already on the screen.</summary>
    public void OnDownloadSkinBundleSuccess(string skinKey, Archive bundle)
    {
        _skinUIAssetBundle.TryAdd(bundle.Name, bundle);
        EventCenter.Invoke(EventNames.SkinUIDownloadComplete, skinKey);
    }

    protected override void OnAwake() => _listeners.On(EventNames.LoginSuccess, GetConfig);

    protected override void OnDestroy() => _listeners.Clear();

    private string? MissingSkinOf(string skinKey)
    {
        if (string.IsNullOrEmpty(skinKey)) return null;
        string name = GetSkinName(skinKey);
        return name != "" && GetSkinUIBundle(name) is null ? name : null;
    }
}
