namespace Tidewarden.Engine;

public static class SafeFile
{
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
            File.WriteAllBytes(draft, bytes);
            File.Move(draft, path, overwrite: true);
        }
        finally
        {
            File.Delete(draft);
        }
    }
}
