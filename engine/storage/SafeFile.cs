namespace Tidewarden.Engine;

public static class SafeFile
{
    static SafeFile() => World.Resetting += () => Disk = File.WriteAllBytes;

    /// <summary>Writes one file. A test puts a disk here that runs full.</summary>
    internal static Action<string, ReadOnlySpan<byte>> Disk { get; set; } = File.WriteAllBytes;

    /// <summary>
    /// Replaces a file as a whole: a reader, or the next run after a kill, finds the old content or the new, never a part.
    /// Makes missing folders. Any thread may call it; of two writers the later wins.
    /// </summary>
    public static void Write(string path, ReadOnlySpan<byte> bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string draft = $"{path}.{Guid.NewGuid():N}.tmp";
        try
        {
            Disk(draft, bytes);
            File.Move(draft, path, overwrite: true);
        }
        finally
        {
            File.Delete(draft);
        }
    }
}
