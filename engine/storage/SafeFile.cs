namespace Tidewarden.Engine;

/// <summary>
/// Replaces a file as a whole: a reader, or the next run after a kill, finds the old content or the new, never a part.
/// Makes missing folders. Any thread or process may call it; of two writers the later wins.
/// </summary>
public static class SafeFile
{
    private const int MostRefusals = 20;

    static SafeFile() => World.Resetting += () => Disk = WriteAll;

    /// <summary>Writes one file. A test puts a disk here that runs full.</summary>
    internal static Action<string, ReadOnlySpan<byte>> Disk { get; set; } = WriteAll;

    /// <param name="flush">Comes back when the disk itself has the file. Else a power cut may leave it empty.</param>
    public static void Write(string path, ReadOnlySpan<byte> bytes, bool flush = false)
    {
        using var draft = new Draft(path);
        Disk(draft.Name, bytes);
        if (flush) Flush(draft.Name);
        draft.TakePlace();
        if (flush) Flush(path); // its name is in the folder's pages
    }

    /// <summary>Waits until the disk has what was written into a file.</summary>
    public static void Flush(string path)
    {
        using var file = new FileStream(path, FileMode.Open, FileAccess.Write, FileShare.ReadWrite);
        file.Flush(flushToDisk: true);
    }

    /// <param name="forAll">Others on the computer may read it.</param>
    public static void Write(string path, Action<Stream> write, bool forAll = false)
    {
        using var draft = new Draft(path);
        using (FileStream stream = forAll ? File.Create(draft.Name) : CreateForOwner(draft.Name)) write(stream);
        draft.TakePlace();
    }

    /// <summary>Settings hold the guest's secret, so nobody else on the computer may read what the game writes.</summary>
    private static FileStream CreateForOwner(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new FileStream(path, options);
    }

    private static void WriteAll(string path, ReadOnlySpan<byte> bytes)
    {
        using FileStream file = CreateForOwner(path);
        file.Write(bytes);
    }

    private sealed class Draft : IDisposable
    {
        private readonly string _path;

        public Draft(string path)
        {
            _path = path;
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        }

        public string Name => field ??= $"{_path}.{Guid.NewGuid():N}.tmp";

        /// <summary>Windows refuses while somebody reads the old file or puts another in its place, which is soon over.</summary>
        public void TakePlace()
        {
            for (int refusals = 0;; Thread.Sleep(5))
            {
                try
                {
                    File.Move(Name, _path, overwrite: true);
                    return;
                }
                catch (UnauthorizedAccessException) when (OperatingSystem.IsWindows() && refusals++ < MostRefusals)
                {
                }
            }
        }

        public void Dispose() => File.Delete(Name);
    }
}
