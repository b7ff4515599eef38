namespace Tidewarden.Play;

/// <summary>The files of a session at one moment. Another session can go on from there, as often as one likes.</summary>
public sealed class PlayMoment : IDisposable
{
    private readonly DirectoryInfo _files = Directory.CreateTempSubdirectory("tidewarden-moment");

    internal PlayMoment(DateTimeOffset time, DirectoryInfo folder)
    {
        Time = time;
        Copy(folder, _files);
    }

    internal DateTimeOffset Time { get; }

    public void Dispose() => _files.Delete(recursive: true);

    internal void Restore(DirectoryInfo folder) => Copy(_files, folder);

    // Nobody writes between two frames, so plain copies are whole. The database makes its "-shm" file anew.
    private static void Copy(DirectoryInfo from, DirectoryInfo to)
    {
        foreach (FileInfo file in from.EnumerateFiles("*", SearchOption.AllDirectories)
            .Where(file => !file.Name.EndsWith("-shm", StringComparison.Ordinal)))
        {
            string copy = Path.Combine(to.FullName, Path.GetRelativePath(from.FullName, file.FullName));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            file.CopyTo(copy);
        }
    }
}
