namespace Tidewarden.Client;

/// <summary>Where a picture inside a rich text comes from: the values of its tag's "assetType".</summary>
public static class QuadAssetTypes
{
    public const string ObjectCache = "objCache";
    public const string DynamicalIcon = "dynamical";
    public const string Url = "url";
}
