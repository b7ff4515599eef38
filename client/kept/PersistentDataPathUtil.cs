namespace Tidewarden.Client;

/// <summary>Finds the storage folders of an Android device that exist and can be written. It looks for them below the game's data folder.</summary>
public static class PersistentDataPathUtil
{
    private static string[]? _persistentDataPaths;

    static PersistentDataPathUtil() => World.Resetting += () => _persistentDataPaths = null;

    /// <summary>The internal folder, the external one and the data folder, as far as they were found at the first use.</summary>
    public static IReadOnlyList<string> persistentDataPaths =>
        _persistentDataPaths ??= [.. new[] { persistentDataPathInternal, persistentDataPathExternal, DataFolder.Path }.OfType<string>().Distinct()];

    public static string? persistentDataPath => persistentDataPaths is [var first, ..] ? first : null;

    public static string? persistentDataPathInternal
    {
        get
        {
            if (Utils.IsEditor) return DataFolder.Path;
            string package = GameSettings.Instance.PackageName;
            return GetPersistentDataPath("storage", "emulated", "0", "Android", "data", package, "files")
                ?? GetPersistentDataPath("data", "data", package, "files");
        }
    }

    public static string? persistentDataPathExternal => Utils.IsEditor
        ? null
        : GetPersistentDataPath("storage", "sdcard0") ?? GetPersistentDataPath("storage", "sdcard1") ?? GetPersistentDataPath("mnt", "sdcard");

    /// <summary>Makes the folder if its parent is there. Null when it is not, or nothing can be written.</summary>
    public static string? GetPersistentDataPath(params string[] components)
    {
        try
        {
            string path = Path.Join([DataFolder.Path, .. components]);
            if (!Directory.Exists(Path.GetDirectoryName(path))) return null;
            Directory.CreateDirectory(path);
            if (IsDirectoryWritable(path)) return path;
            Debug.LogError("persistent data path not writable: ", path);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Debug.LogException(failure);
        }

        return null;
    }

    public static bool IsDirectoryWritable(string path)
    {
        if (!Directory.Exists(path)) return false;
        try
        {
            File.Create(Path.Combine(path, Path.GetRandomFileName()), 1, FileOptions.DeleteOnClose).Dispose();
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    public static bool FileExists(string path, string relativePath) => Directory.Exists(path) && File.Exists(Path.Join(path, relativePath));
}
