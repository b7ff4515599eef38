namespace Tidewarden.Engine;

/// <summary>
/// Replaces a file as a whole: a reader, or the next run after a kill, finds the old content or the new, never a part.
/// Makes missing folders. Any thread or process may call it; of two writers the later wins.
/// </summary>
public static class SafeFile
{
    private const int MostRefusals = 20, InUseOnWindows = unchecked((int)0x80070020);

    static SafeFile() => World.Resetting += () => Disk = WriteAll;

    /// <summary>Writes one file. A test puts a disk here that runs full.</summary>
    internal static Action<string, ReadOnlySpan<byte>> Disk { get; set; } = WriteAll;

    /// <param name="flush">
    /// Comes back when the disk itself has the file; else a power cut may leave it empty. A system that refuses is then given two seconds to
    /// think better of it, and else a tenth of one, as the game stands still meanwhile.
    /// </param>
    public static void Write(string path, ReadOnlySpan<byte> bytes, bool flush = false)
    {
        using var draft = new Draft(path);
        Disk(draft.Name, bytes);
        if (flush) Flush(draft.Name);
        draft.TakePlace(isPatient: flush);
        if (flush) Flush(path); // the disk must have the file's new name too
    }

    /// <summary>Waits until the disk has what was written into a file.</summary>
    private static void Flush(string path)
    {
        Insist(isPatient: true, () =>
        {
            using var file = new FileStream(path, FileMode.Open, FileAccess.Write, FileShare.ReadWrite);
            file.Flush(flushToDisk: true);
        });
    }

    /// <summary>For tools: a system that refuses is given two seconds to think better of it.</summary>
    /// <param name="forAll">Others on the computer may read it.</param>
    public static void Write(string path, Action<Stream> write, bool forAll = false)
    {
        using var draft = new Draft(path);
        using (FileStream stream = forAll ? File.Create(draft.Name) : CreateForOwner(draft.Name)) write(stream);
        draft.TakePlace(isPatient: true);
    }

    /// <summary>Windows refuses while somebody reads a file, replaces it, or looks for viruses in a new one. A full disk is another fault.</summary>
    public static bool IsInUse(Exception error) =>
        OperatingSystem.IsWindows() && error is UnauthorizedAccessException or IOException { HResult: InUseOnWindows };

    /// <summary>Tries again while somebody has the file, which is soon over.</summary>
    private static void Insist(bool isPatient, Action work)
    {
        int refusals = 0;
        while (true)
        {
            try
            {
                work();
                return;
            }
            catch (Exception refusal) when (IsInUse(refusal) && refusals++ < MostRefusals)
            {
            }

            Thread.Sleep(isPatient ? 100 : 5);
        }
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

        public void TakePlace(bool isPatient) => Insist(isPatient, () => File.Move(Name, _path, overwrite: true));

        public void Dispose() => File.Delete(Name);
    }
}
