namespace Tidewarden.Content;

/// <summary>Ways with files that hold when several builds run at once.</summary>
internal static class Files
{
    private const int MostRefusals = 100;

    /// <summary>Waits until no other process or thread holds this lock. The system lets it go if its holder dies.</summary>
    /// <param name="keep">False to delete the file with the lock, where two holders for a moment do no harm.</param>
    public static IDisposable Lock(string path, bool keep = true)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        FileOptions end = keep ? FileOptions.None : FileOptions.DeleteOnClose;
        int refusals = 0;
        while (true)
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, bufferSize: 1, end);
            }
            catch (IOException) when (File.Exists(path) || refusals++ < MostRefusals)
            {
                // Somebody holds it, or has just deleted it. Where no such file can be made, the error is thrown after three seconds.
            }
            catch (UnauthorizedAccessException) when (refusals++ < MostRefusals)
            {
                // Windows says this of a file that is about to go.
            }

            Thread.Sleep(30);
        }
    }

    /// <summary>The files below a folder in a fixed order, without hidden ones and editors' backups.</summary>
    public static IEnumerable<string> Below(string folder) => Directory.Exists(folder)
        ? Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Where(file => Path.GetFileName(file) is not (['.', ..] or [.., '~'])).Order(StringComparer.Ordinal)
        : [];

    public static string Relative(string folder, string path) => Path.GetRelativePath(folder, path).Replace('\\', '/');
}
