namespace Tidewarden.Content;

/// <summary>Makes assets from one folder of the content. Every class that implements this is run, side by side with the others.</summary>
internal interface IContentStep
{
    /// <summary>The folder of <c>content/</c> whose files are this step's business: they are not copied as plain files.</summary>
    string Folder { get; }

    void Run(ContentBuild build);
}
