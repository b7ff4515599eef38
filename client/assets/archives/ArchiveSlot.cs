namespace Tidewarden.Client;

/// <summary>All that the loader knows of one archive name.</summary>
internal sealed class ArchiveSlot(string name)
{
    public string Name => name;

    /// <summary>Stays for a while after the last reference has gone, in case it is wanted again. One with dependencies is closed at once.</summary>
    public Archive? Archive { get; set; }

    public int References { get; set; }

    public float Progress { get; set; }

    public bool IsLoading { get; set; }

    /// <summary>Whether all its assets are prepared, and not only those that are asked for.</summary>
    public bool IsWanted { get; set; }

    /// <summary>Done when other threads have read its assets. Null unless it is wanted whole.</summary>
    public IOperation? Preparation { get; set; }

    /// <summary>Direct or not. Null until the archive is asked for by its own name.</summary>
    public ArchiveSlot[]? Dependencies { get; set; }

    public bool IsLoaded => Archive is not null && References > 0;

    public void Close()
    {
        Archive?.Unload(assetsToo: true);
        Archive = null;
        Preparation = null;
        IsWanted = false;
    }
}
