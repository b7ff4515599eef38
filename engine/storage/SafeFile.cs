namespace Tidewarden.Engine;

public static class SafeFile
{
    private const int MostRefusals = 20;

    static SafeFile() => World.Resetting += () => Disk = WriteForOwner;

    /// <summary>Writes one file. A test puts a disk here that runs full.</summary>
    internal static Action<string, ReadOnlySpan<byte>> Disk { get; set; } = WriteForOwner;

    /// <summary>
    /// Replaces a file as a whole: a reader, or the next run after a kill, finds the old content or the new, never a part.
    /// Nobody else on the computer can read it. Makes missing folders. Any thread may call it; of two writers the later wins.
    /// </summary>
    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string draft = $"{path}.{Guid.NewGuid():N}.tmp";
        try
        {
            Disk(draft, bytes);
            Replace(path, draft);
        }
        finally
        {
            File.Delete(draft);
        }
    }

    private static void WriteForOwner(string path, ReadOnlySpan<byte> bytes)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new FileStream(path, options);
        file.Write(bytes);
    }

    /// <summary>Windows refuses while somebody reads the old file or puts another in its place, which is soon over.</summary>
    private static void Replace(string path, string draft)
    {
        for (int refusals = 0;; Thread.Sleep(5))
        {
            try
            {
                File.Move(draft, path, overwrite: true);
                return;
            }
            catch (UnauthorizedAccessException) when (OperatingSystem.IsWindows() && refusals++ < MostRefusals)
            {
            }
        }
    }
}
