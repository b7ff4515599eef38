namespace Tidewarden.Engine;

/// <summary>One file of an archive: its content until that is read, and then its asset. Any thread may read it.</summary>
internal sealed class ArchiveFile(string path, FileBytes content)
{
    private readonly Lock _gate = new();
    private FileBytes? _content = content;

    /// <summary>The asset's global name.</summary>
    public string Name { get; } = Path.ChangeExtension(path, null);

    public string Ending { get; } = Path.GetExtension(path);

    /// <summary>
    /// Whether this thread reads what nobody may ever ask for. Then a failure, here or in what is named here, is neither told nor
    /// remembered: what is lacking may have been unloaded only a moment ago.
    /// </summary>
    [field: ThreadStatic]
    public static bool ReadsAhead { get; set; }

    /// <summary>Null until it is read, and when it is damaged.</summary>
    public object? Asset { get; private set; }

    public object? Read(Type kind, IAssetSource source)
    {
        lock (_gate)
        {
            if (_content is not { } unread) return Asset;
            _content = null; // one that names itself finds nothing, and a damaged one is logged only once
            try
            {
                Asset = AssetKinds.Read(kind, new AssetFile(Name, Archives.ReplacementOf(Name + Ending) ?? unread, source));
            }
            catch (Exception error) when (error is not OutOfMemoryException)
            {
                if (ReadsAhead) _content = unread;
                else Log.Error($"{Name}{Ending} cannot be read: {error.Message}");
            }

            return Asset;
        }
    }
}
