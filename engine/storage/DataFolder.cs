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
        string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile, Environment.SpecialFolderOption.DoNotVerify);
        if (OperatingSystem.IsWindows())
            return System.IO.Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), application);
        if (OperatingSystem.IsMacOS())
            return System.IO.Path.Combine(home, "Library", "Application Support", application);

        // By the XDG rules a relative path counts as not set.
        string? data = Environment.GetEnvironmentVariable("XDG_DATA_HOME");
        if (!System.IO.Path.IsPathRooted(data)) data = System.IO.Path.Combine(home, ".local", "share");
        return System.IO.Path.Combine(data, application.ToLowerInvariant());
    }

    /// <summary>
    /// The folder of <see cref="ByConvention"/>. On Windows, files that an earlier version kept in the user's roaming folder are moved there
    /// first; if something holds them, the result is the roaming folder.
    /// </summary>
    public static string WithOlderFiles(string application)
    {
        string folder = ByConvention(application);
        if (!OperatingSystem.IsWindows()) return folder;
        string roaming = Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData);
        return Inherit(folder, System.IO.Path.Combine(roaming, application));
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

    internal static string Inherit(string path, string older)
    {
        // The folder may be there without a game in it, and one that exists cannot be replaced.
        if (File.Exists(System.IO.Path.Combine(path, PrefsFile.Name)) || !Directory.Exists(older)) return path;
        var moved = new Stack<string>();
        try
        {
            Directory.CreateDirectory(path);

            // The settings come last: if the program is killed before, the next start moves the rest.
            string[] names = [.. Directory.GetFileSystemEntries(older).Select(static entry => System.IO.Path.GetFileName(entry))];
            foreach (string name in names.OrderBy(static name => name == PrefsFile.Name))
            {
                Directory.Move(System.IO.Path.Combine(older, name), System.IO.Path.Combine(path, name));
                moved.Push(name);
            }

            Directory.Delete(older);
            return path;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return TryMoveBack(moved, path, older) ? older : path;
        }
    }

    /// <summary>False when the settings cannot leave the new folder any more. All the rest lies there, too.</summary>
    private static bool TryMoveBack(Stack<string> moved, string path, string older)
    {
        try
        {
            foreach (string name in moved) Directory.Move(System.IO.Path.Combine(path, name), System.IO.Path.Combine(older, name));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return !File.Exists(System.IO.Path.Combine(path, PrefsFile.Name));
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
