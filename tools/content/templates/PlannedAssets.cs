namespace Tidewarden.Content;

/// <summary>The assets of a build as the game will find them, before any archive is written.</summary>
internal sealed class PlannedAssets(ArchivePlan plan) : IAssetSource
{
    private readonly Dictionary<(Type Kind, string Name), object?> _read = [];

    /// <summary>Throws what the kind's reader throws.</summary>
    public object? Find(Type kind, string name)
    {
        if (_read.TryGetValue((kind, name), out object? known)) return known;
        _read[(kind, name)] = null; // one that names itself finds nothing, as in the game
        return _read[(kind, name)] = Describe(kind, name) is { } asset ? AssetKinds.Read(kind, new AssetFile(name, asset.Data.Read(), this)) : null;
    }

    public Asset? Describe(Type kind, string name) => plan.Named(name).FirstOrDefault(asset => AssetKinds.OfEnding(asset.Ending) == kind);
}
