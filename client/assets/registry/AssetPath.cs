namespace Tidewarden.Client;

/// <summary>Where an asset lies: its archive, and the name to ask that archive for. The content tool sorts by the same rules.</summary>
internal readonly record struct AssetPath(string Archive, string Name)
{
    private const string DynamicModules = "DynamicModules";

    /// <summary>Null for a path without a folder.</summary>
    public static AssetPath? Parse(string path)
    {
        int first = path.IndexOf('/'), last = path.LastIndexOf('/');
        if (last < 0) return null;
        string top = path[..first], name = path[(last + 1)..];
        return top switch
        {
            DynamicModules => Dynamic(path),
            "Archives" when last > first => new(path[(first + 1)..path.IndexOf('/', first + 1)].ToLowerInvariant(), name),
            "kit" or "icon" => new(GameAssetRequest.Directory + top, path),
            _ when top.StartsWith("Common", StringComparison.Ordinal) => new(GameAssetRequest.Directory + top.ToLowerInvariant(), name),
            _ => new(GameAssetRequest.Directory + path[..last].ToLowerInvariant(), name),
        };
    }

    public static AssetPath? Dynamic(string path)
    {
        int last = path.LastIndexOf('/');
        if (last < 0) return null;
        string archive = path[..last].ToLowerInvariant().Replace("dynamicmodules/", "").Replace('/', '_');
        return new(I18NManager.Instance.QueryDynamicModuleAssetABName(archive), path[(last + 1)..]);
    }
}
