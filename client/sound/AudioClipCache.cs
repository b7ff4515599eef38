namespace Tidewarden.Client;

/// <summary>The audio archive, the clips taken from it, and which of them have been silent for longest.</summary>
internal sealed class AudioClipCache
{
    private const string AudioAssetBundleName = "lz4_audios";
    private const int MaxCacheAudioNum = 20;

    private static readonly string[] _preloadList =
        ["UIClick.mp3", "UIClickOn.mp3", "PanelShow.mp3", "PanelHide.mp3", BackgroundMusic.MainTrack];

    /// <summary>An entry holds no clip when the archive has something else under that name.</summary>
    private readonly Dictionary<string, AudioClip?> _loadedClipDict = [];
    private readonly Dictionary<string, float> _stopAudioDict = [];
    private ArchiveLoad? _opening;
    private Archive? _audioAssetBundle;

    /// <summary>Asked before the archive has been read, it waits for the answer.</summary>
    public bool IsOpen
    {
        get
        {
            FinishOpening();
            return _audioAssetBundle is not null;
        }
    }

    private static string ArchivePath => ContentFolders.PackedArchive(AudioAssetBundleName);

    /// <summary>A routine. The archive is by far the largest, so another thread reads it.</summary>
    public IEnumerator Open()
    {
        if (Application.IsDevelopment && !File.Exists(ArchivePath)) yield break;
        yield return _opening = Archive.OpenAsync(ArchivePath);
        FinishOpening();
    }

    public void Close()
    {
        _opening = null;
        _audioAssetBundle?.Unload(assetsToo: true);
        _audioAssetBundle = null;
        _loadedClipDict.Clear();
        _stopAudioDict.Clear();
    }

    public bool IsLoaded(string name) => _loadedClipDict.ContainsKey(name);

    public AudioClip? Find(string name) => _loadedClipDict.GetValueOrDefault(name);

    public void Preload() => Array.ForEach(_preloadList, Preload);

    public void Preload(string name)
    {
        if (!IsOpen || IsLoaded(name)) return;
        Take(name);
        if (Find(name) is null) Log.Error("load audio from assetbundle failed, name=" + name);
    }

    public IEnumerator LoadAudioAsync(string name)
    {
        bool hasArchive = _opening is not null || IsOpen;
        if (!hasArchive || IsLoaded(name)) yield break;
        yield return _opening is { IsDone: false } ? _opening : null;
        if (IsOpen) Take(name);
    }

    public void NoteInUse(string name) => _stopAudioDict.Remove(name);

    public void NoteStopped(string name)
    {
        if (IsLoaded(name) && !IsPreloaded(name)) _stopAudioDict[name] = Time.Now;
    }

    /// <summary>Unloads one clip at most.</summary>
    public void UnloadOldestIfTooMany()
    {
        if (_stopAudioDict.Count <= MaxCacheAudioNum) return;
        (string name, float stoppedAt) = _stopAudioDict.MinBy(entry => entry.Value);
        if (stoppedAt < Time.Now) Unload(name);
    }

    public void Unload(string name)
    {
        _loadedClipDict.Remove(name);
        _stopAudioDict.Remove(name);
    }

    public void UnloadAll()
    {
        foreach (string name in _loadedClipDict.Keys.Where(name => !IsPreloaded(name)).ToArray()) Unload(name);
    }

    private static bool IsPreloaded(string name) => Array.IndexOf(_preloadList, name) >= 0;

    private void FinishOpening()
    {
        if (_opening is null) return;
        _audioAssetBundle = _opening.Finish();
        _opening = null;
        if (_audioAssetBundle is null) Log.Error("load audio assetbundle failed, path=" + ArchivePath);
    }

    private void Take(string name)
    {
        if (_audioAssetBundle?.Contains(name) == true) _loadedClipDict[name] = _audioAssetBundle.Load<AudioClip>(name);
    }
}
