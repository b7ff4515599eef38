namespace Tidewarden.Engine;

/// <summary>
/// Where the program keeps its files from run to run. Until one is named it is a temporary folder that goes with the next reset,
/// so a test can never touch a player's files.
/// </summary>
public static class DataFolder
{
    private const int AlmostNothing = 1 << 20;

    private static string? _path;
    private static bool _temporary;

    static DataFolder()
    {
        World.Resetting += Reset;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => DeleteIfTemporary();
    }

    /// <summary>The full path, without a separator at its end. The folder exists.</summary>
    public static string Path
    {
        get
        {
            if (_path is null)
            {
                _path = Directory.CreateTempSubdirectory("data-").FullName;
                _temporary = true;
            }
            return _path;
        }
    }

    /// <summary>Whether its disk takes no more. The system is asked each time.</summary>
    public static bool IsFull
    {
        get
        {
            try
            {
                return new DriveInfo(Path).AvailableFreeSpace < AlmostNothing;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException)
            {
                return false;
            }
        }
    }

    public static string PathOf(string relativePath) => System.IO.Path.Combine(Path, relativePath);

    /// <summary>Takes this folder from now on and makes it if need be. The stored settings are read from it anew.</summary>
    public static void Use(string path)
    {
        string full = System.IO.Path.TrimEndingDirectorySeparator(Directory.CreateDirectory(path).FullName);
        Prefs.Close();
        if (full != _path) DeleteIfTemporary();
        _temporary = false;
        _path = full;
    }

    /// <summary>The folder that this system's convention gives to an application of that name.</summary>
    public static string ByConvention(string application)
    {
        // On a Mac the system's own answer passes over $HOME, and whoever has set that would not find their island again.
        string folder = OperatingSystem.IsMacOS()
            ? System.IO.Path.Combine(Known(Environment.SpecialFolder.UserProfile), "Library", "Application Support")
            : Known(Environment.SpecialFolder.LocalApplicationData);
        return System.IO.Path.Combine(folder, OperatingSystem.IsLinux() ? application.ToLowerInvariant() : application);

        static string Known(Environment.SpecialFolder folder) => Environment.GetFolderPath(folder, Environment.SpecialFolderOption.DoNotVerify);
    }

    /// <summary>Lets nobody else on the computer look into a folder, and makes it if need be. On Windows it is closed to them already.</summary>
    public static void CloseToOthers(string path)
    {
        if (OperatingSystem.IsWindows()) return;
        try
        {
            Directory.CreateDirectory(path);
            File.SetUnixFileMode(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Whoever needs to write there will say so.
        }
    }

    private static void Reset()
    {
        Prefs.Close();
        DeleteIfTemporary();
        _path = null;
    }

    private static void DeleteIfTemporary()
    {
        if (!_temporary) return;
        _temporary = false;
        try
        {
            Directory.Delete(_path!, recursive: true);
        }
        catch (IOException)
        {
            // Something still holds a file in it; the system clears its temporary folder by itself.
        }
    }
}
