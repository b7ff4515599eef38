using System.Reflection;

namespace Tidewarden.Content;

/// <summary>What the verdicts of <see cref="AssetChecks"/> depend on. Of pictures, meshes and sounds that is only their names.</summary>
internal sealed class CheckKeys
{
    private readonly ArchivePlan _plan;
    private readonly CacheKey _shared;

    public CheckKeys(ContentBuild build, ArchivePlan plan, Assembly? client)
    {
        _plan = plan;
        Assembly?[] code = [typeof(CheckKeys).Assembly, typeof(Template).Assembly, client];

        // The names of kit parts and clips are often put together from parameters, so any template may depend on any of them.
        IEnumerable<Asset> shared = plan.Assets.Where(asset =>
            asset.Ending == ".figure" || (asset.IsHandWritten && (!IsTemplate(asset) || asset.Archive == ArchiveNames.Kit)));
        _shared = build.Key().With(code.Select(assembly => $"{assembly?.ManifestModule.ModuleVersionId}"), plan.Manifest,
            string.Join('\n', plan.Assets.Select(asset => $"{asset.Archive} {asset.Entry}")), WithTemplatesNamed(shared));
        OfAll = _shared.With(WithTemplatesNamed(plan.Assets.Where(IsTemplate)), string.Join('\n', build.Texts.Keys));
    }

    public CacheKey OfAll { get; }

    public CacheKey Of(Asset template) => _shared.With(WithTemplatesNamed([template]));

    private static bool IsTemplate(Asset asset) => asset.Ending == ".xml";

    /// <summary>The hashes of the assets, and of the templates that they name, directly or not.</summary>
    private string WithTemplatesNamed(IEnumerable<Asset> assets)
    {
        List<Asset> found = [.. assets];
        var seen = new HashSet<Asset>(found, ReferenceEqualityComparer.Instance);
        for (int i = 0; i < found.Count; i++)
            found.AddRange(found[i].Uses.SelectMany(_plan.Named).Where(IsTemplate).Where(seen.Add));
        return string.Join('\n', found.Select(asset => $"{asset.Entry} {asset.Data.Hash}"));
    }
}
