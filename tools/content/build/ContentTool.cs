using System.Reflection;

namespace Tidewarden.Content;

/// <summary>One whole build: from the content folder to what is packed and published.</summary>
internal static class ContentTool
{
    /// <summary>Web pages, which are published as they are.</summary>
    private const string PagesFolder = "html";

    /// <summary>Returns the faults found. With any, what was published before stays as it is.</summary>
    public static IReadOnlyList<ContentException> Run(BuildOptions options)
    {
        var build = new ContentBuild(options);
        IContentStep[] steps = FindSteps();
        var tables = new TableSet(build);
        var resources = new ResourceSet(build);

        // Once it is loaded, the engine finds the game's components in it.
        Assembly? client = options.Client is { } path ? Assembly.LoadFrom(path) : null;

        IEnumerable<Action> stepRuns = steps.Select(step => (Action)(() => build.Try(() => step.Run(build))));
        Parallel.Invoke([() => _ = build.Texts, () => build.Try(tables.Read), .. stepRuns]);
        resources.Read(client);
        PlainFiles.Add(build, [TextCatalogue.Folder, TableSet.Folder, ResourceSet.Folder, PagesFolder, .. steps.Select(step => step.Folder)]);
        if (client != null) FallbackWindows.Add(build, client);
        build.Try(() => Icons.Add(build));
        if (build.Errors.Count == 0) Collages.Add(build);
        tables.CheckAndComplete();
        if (build.Errors.Count > 0) return build.Errors;

        var archives = new ArchivePlan(build, Atlases.Make(build));
        if (build.Errors.Count == 0) new AssetChecks(build, archives).Run(client);
        if (build.Errors.Count > 0) return build.Errors;

        var output = new Output(options.Output);
        archives.Publish(output);
        resources.Publish(output);
        if (build.Source("CREDITS.md") is { } credits)
            output.Write("packed/CREDITS.md", Blob.Of([.. credits.Bytes, .. FontStep.Licences(build).Read()]));
        foreach (SourceFile page in build.Sources(PagesFolder))
            output.Write($"host/{PagesFolder}/{page.Name}{page.Ending}", Blob.Of(page.Bytes));
        Records.Publish(output, tables, Localisation.Publish(output, build, archives));
        output.Finish();
        build.Cache.Trim();
        return [];
    }

    private static IContentStep[] FindSteps() =>
    [
        .. typeof(ContentTool).Assembly.GetTypes()
            .Where(type => type is { IsClass: true, IsAbstract: false } && type.IsAssignableTo(typeof(IContentStep)))
            .Select(type => (IContentStep)Activator.CreateInstance(type)!),
    ];
}
