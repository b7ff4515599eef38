namespace Tidewarden.Client;

internal sealed class I18NResLoader_AssetBundle : I18NResLoader
{
    private const string I18NLocalBundlePreffix = "/assets/localizedres/";

    private AssetBundleOperation? _load;

    public override void Dispose()
    {
        if (_load is not null) AssetBundleManager.Unload(_load.AssetBundleName);
        _load = null;
    }

    public override bool ContainsResource(string resName) => _load?.Bundle?.Contains(resName) == true;

    public override bool Query<T>(string resName, out T? result) where T : class
    {
        result = null;
        if (!ContainsResource(resName)) return false;
        result = _load!.Bundle!.Load<T>(resName);
        if (result is null)
            Debug.LogError($"[I18NResLoader_AssetBundle][{ResName}] load asset failed, resName={resName}");
        return result is not null;
    }

    protected override IEnumerator LoadConfig(I18NResConf conf)
    {
        if (LocateType == EI18NResLocateType.None)
        {
            Debug.LogError("[I18NResLoader_AssetBundle] not supported path:" + conf.resourcePath);
            yield break;
        }

        string? name = LocateType == EI18NResLocateType.Http ? DownloadedName() : PackedName();
        if (string.IsNullOrEmpty(name))
        {
            string reason = name is null ? "invalid res path:" : "cannot found assetbundle name, path=";
            Debug.LogError($"[I18NResLoader_AssetBundle] {reason}{ResPath}");
            yield break;
        }

        AssetBundleOperation load = AssetBundleManager.Load(name);
        _load = load;
        yield return load;
        IsInitedSuccess = load.Bundle is not null;
    }

    private string? DownloadedName()
    {
        string fileName = ResPath[(ResPath.LastIndexOf('/') + 1)..];
        if (fileName == "") return null;

        // The table of published archives answers only once the language has loaded, and this archive is part of that.
        string name = AssetBundleManager.GetBundleNameByFileName(fileName);
        if (name != "" && !AssetBundleManager.IsPackedAssetBundle(name)) AssetBundleManager.SetUrl(name, ResPath);
        return name;
    }

    private string? PackedName()
    {
        string path = Utils.HandleI18NResBundleName(ResPath.Replace("gameobject.", ""));
        int start = path.IndexOf(I18NLocalBundlePreffix, StringComparison.Ordinal);
        return start < 0 ? null : path[(start + 1)..];
    }
}
