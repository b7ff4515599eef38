namespace Tidewarden.Content;

/// <summary>One file of an archive.</summary>
/// <param name="Name">The global name, which also decides the archive.</param>
/// <param name="Uses">Global names of what must be loaded with it. Those that name nothing are passed over.</param>
internal sealed record Asset(string Name, string Ending, Blob Data, IReadOnlyList<string> Uses)
{
    public string Archive { get; init; } = ArchiveNames.Of(Name);

    /// <summary>Set for a picture that still has to be put on a page.</summary>
    public PictureShape? Picture { get; init; }

    /// <summary>The file to blame when something is wrong with it.</summary>
    public string Origin { get; init; } = "content";

    /// <summary>Goes into its archive as somebody wrote it, so nothing has checked it yet.</summary>
    public bool IsHandWritten { get; init; }

    public string Entry => Name + Ending;
}
