namespace Tidewarden.Engine;

/// <summary>Where the built content lies: in the first folder "content" with a "packed" in it, beside the program or above it.</summary>
public static class ContentFolders
{
    /// <summary>The folder of the archives, and the name of the one that holds their manifest.</summary>
    public const string Platform = "Android";

    public static string Root { get; } = FindRoot();

    /// <summary>The checkout whose build has made the content; for a published game, some folder above it.</summary>
    public static string Repository => Path.GetFullPath(Path.Combine(Root, "..", ".."));

    /// <summary>What ships with the program.</summary>
    public static string Packed => Path.Combine(Root, "packed");

    /// <summary>What a content host serves.</summary>
    public static string Host => Path.Combine(Root, "host");

    public static string PackedArchive(string name) => Path.Combine(Packed, "AssetBundles", Platform, name + Archive.Ending);

    private static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            string root = Path.Combine(folder.FullName, "content");
            if (Directory.Exists(Path.Combine(root, "packed"))) return root;
        }

        return Path.Combine(AppContext.BaseDirectory, "content");
    }
}
