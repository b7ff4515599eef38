namespace Tidewarden.Client;

/// <summary>Players' head pictures by address: from memory, from a file, or from the network, once for all who wait.</summary>
public sealed class HeadImageDownload : Component
{
    /// <summary>Pictures kept in memory, and on disk.</summary>
    public const int MaxSize = 100;

    private const float MergeSeconds = 60;

    private static HeadImageDownload? s_instance;

    private readonly OrderedDictionary<string, Texture> _textures = [];
    private readonly Dictionary<string, Action<Texture>> _onLoadFinishDict = [];
    private readonly HashSet<string> _loadingUrls = [];
    private readonly HeadImageFiles _files = new();

    public static HeadImageDownload Instance =>
        s_instance.Alive() ?? (s_instance = new Node("HeadImgDownload") { KeptAcrossScenes = true }.Add<HeadImageDownload>());

    /// <summary>Withdraws a callback that still waits.</summary>
    public static void UnRegisterLoadedCallback(string? url, Action<Texture> cb)
    {
        if (url is null || s_instance.Alive() is not { } heads || !heads._onLoadFinishDict.Remove(url, out Action<Texture>? waiting)) return;
        if (waiting - cb is { } rest) heads._onLoadFinishDict[url] = rest;
    }

    /// <param name="dontCache">Keeps a download out of the files of this cache.</param>
    /// <param name="onDownload">Called at once when the picture is not in memory.</param>
    /// <param name="onLoaded">Called once, when the picture is there. After a failure it goes on waiting for a later success.</param>
    public void GetImageFromUrl(string? url, bool dontCache, Action? onDownload, Action<Texture>? onLoaded)
    {
        if (string.IsNullOrEmpty(url)) return;
        if (onLoaded is not null) _onLoadFinishDict[url] = _onLoadFinishDict.GetValueOrDefault(url) + onLoaded;
        if (GetTextureFromRam(url) is { } texture)
        {
            if (Debug.enabled) Debug.Log("[HeadImage] load img from ram:url=" + url);
            ExecuteCallback(url, texture);
            return;
        }

        onDownload?.Invoke();
        if (_loadingUrls.Add(url)) Run(Load(url, dontCache)).Finally(() => _loadingUrls.Remove(url));
    }

    public Texture? GetTextureFromRam(string url) => _textures.GetValueOrDefault(url);

    protected override void Awake() => Every(MergeSeconds, MergeSeconds, _files.RecordUsed);

    private IEnumerator Load(string url, bool dontCache)
    {
        string md5 = Utils.StringToMD5(url);
        Texture? texture = null;
        if (_files.HaveTextureInFile(md5))
        {
            string path = _files.GetCachedImgPath(md5);
            BackgroundWork<Texture?> reading = Background.Run(() => Texture.Decode(File.ReadAllBytes(path)));
            yield return reading;
            texture = reading.Error is null ? reading.Result : null;
            if (texture is not null) Debug.Log($"[HeadImage] load img from file:url={url}, path={path}");
        }

        if (texture is null)
        {
            _files.IconUsedtimeRegister(md5);
            yield return DownloadHelper.DownloadTexture(url, downloaded => texture = downloaded);
            if (texture is null) yield break;
            if (!dontCache) _files.CachedTexture(md5, texture);
        }

        if (_textures.Count >= MaxSize) _textures.RemoveAt(0);
        _textures[url] = texture;
        ExecuteCallback(url, texture);
    }

    private void ExecuteCallback(string url, Texture texture)
    {
        _onLoadFinishDict.Remove(url, out Action<Texture>? waiting);
        foreach (Action<Texture> callback in Delegate.EnumerateInvocationList(waiting)) Log.Guard(callback, texture);
    }
}
