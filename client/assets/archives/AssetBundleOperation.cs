namespace Tidewarden.Client;

/// <summary>The load of an archive and all that it needs. Yield it, then read <see cref="Bundle"/> or <see cref="Error"/>.</summary>
public sealed class AssetBundleOperation(string assetBundleName) : IOperation
{
    public string AssetBundleName => assetBundleName;

    /// <summary>Null also when every reference was given back before it came.</summary>
    public Archive? Bundle { get; internal set; }

    /// <summary>0 to 1.</summary>
    public float Progress { get; internal set; }

    public string? Error { get; internal set; }

    public bool IsDone => Progress >= 1 || Error is not null;
}
