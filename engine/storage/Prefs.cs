namespace Tidewarden.Engine;

/// <summary>
/// The stored settings: whole numbers, numbers and texts by key, in the <see cref="DataFolder"/>. A key holds one value; asked for
/// as another kind it gives the default. Changes are written with the frame that is drawn next, or at once by <see cref="Save"/>.
/// </summary>
public static class Prefs
{
    private static Dictionary<string, object>? _values;
    private static bool _changed;

    static Prefs()
    {
        World.Hook(FramePhase.Draw, Save);
        Application.PauseChanged += _ => Save();
        Application.Quitting += Save;
    }

    private static Dictionary<string, object> Values => _values ??= PrefsFile.Read(DataFolder.PathOf(PrefsFile.Name));

    public static bool HasKey(string key) => Values.ContainsKey(key);

    public static int GetInt(string key, int fallback = 0) => Get(key, fallback);

    public static float GetFloat(string key, float fallback = 0) => Get(key, fallback);

    public static string GetString(string key, string fallback = "") => Get(key, fallback);

    public static void SetInt(string key, int value) => Set(key, value);

    public static void SetFloat(string key, float value) => Set(key, value);

    public static void SetString(string key, string? value) => Set(key, value ?? "");

    public static void DeleteKey(string key) => _changed |= Values.Remove(key);

    public static void DeleteAll()
    {
        _changed |= Values.Count > 0;
        Values.Clear();
    }

    /// <summary>Writes what has changed. If the disk refuses, the values stay in memory and the next change tries again.</summary>
    public static void Save()
    {
        if (!_changed) return;
        _changed = false;
        try
        {
            PrefsFile.Write(DataFolder.PathOf(PrefsFile.Name), Values);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Cannot save the settings: {e.Message}");
        }
    }

    /// <summary>Saves and forgets; the next use reads the file again.</summary>
    internal static void Close()
    {
        Save();
        _values = null;
    }

    private static T Get<T>(string key, T fallback) => Values.GetValueOrDefault(key) is T value ? value : fallback;

    private static void Set<T>(string key, T value) where T : IEquatable<T>
    {
        if (Values.GetValueOrDefault(key) is T old && old.Equals(value)) return;
        Values[key] = value;
        _changed = true;
    }
}
