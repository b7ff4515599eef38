namespace Tidewarden.Content;

/// <summary>Files that go into their archives as they are: templates, the kit, clips, skeletons and the like.</summary>
internal static class PlainFiles
{
    private const string Kit = "kit";

    public static void Add(ContentBuild build, HashSet<string> claimedFolders)
    {
        foreach (SourceFile source in build.AllSources)
        {
            if (source.Path.Split('/') is not [_, var folder, _, ..] || claimedFolders.Contains(folder) || source.Ending == ".md") continue;
            string name = folder == Kit ? $"{Kit}/{source.Name}" : source.Name;
            build.Assets.Add(new Asset(name, source.Ending, Blob.Of(source.Bytes), UsesOf(source))
            {
                Origin = source.Path,
                IsHandWritten = true,
            });
        }
    }

    // A template names a part of the kit without the folder.
    private static string[] UsesOf(SourceFile source) => source.IsText ? GlobalNames.In(source.Text.Replace($"{Kit}=\"", $"\"{Kit}/")) : [];
}
