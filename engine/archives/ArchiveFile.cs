namespace Tidewarden.Engine;

/// <summary>One file of an archive: its bytes until they are read, and then its asset. Any thread may read it.</summary>
internal sealed class ArchiveFile(string path, byte[] bytes)
{
    [ThreadStatic] private static bool _readingAhead;

    private readonly Lock _gate = new();
    private byte[]? _bytes = bytes;

    /// <summary>The asset's global name.</summary>
    public string Name { get; } = Path.ChangeExtension(path, null);

    public string Ending { get; } = Path.GetExtension(path);

    /// <summary>Null until it is read, and when it is damaged.</summary>
    public object? Asset { get; private set; }

    public object? Read(Type kind, IAssetSource source)
    {
        lock (_gate)
        {
            if (_bytes is not { } unread) return Asset;
            _bytes = null; // one that names itself finds nothing, and a damaged one is logged only once
            try
            {
                Asset = AssetKinds.Read(kind, new AssetFile(Name, Archives.ReplacementOf(Name + Ending) ?? unread, source));
            }
            catch (Exception error) when (error is not OutOfMemoryException)
            {
                if (_readingAhead) _bytes = unread;
                else Log.Error($"{Name}{Ending} cannot be read: {error.Message}");
            }

            return Asset;
        }
    }

    /// <summary>
    /// A failure, here or in what it names, is neither told nor remembered: nobody may ever ask for it, and what it lacks may have been
    /// unloaded only a moment ago.
    /// </summary>
    public object? ReadAhead(Type kind, IAssetSource source)
    {
        _readingAhead = true;
        try
        {
            return Read(kind, source);
        }
        finally
        {
            _readingAhead = false;
        }
    }
}
