using System.Text.RegularExpressions;
using Tidewarden.Content;
using Tidewarden.Engine;

namespace Tidewarden.UnitTests;

/// <summary>The game's real content, as the build has published it.</summary>
public sealed class PublishedContentTests : WorldTest
{
    private static readonly Regex SoundName = new(@"^\w+\.(mp3|ogg|wav)$");
    private static readonly Regex KeyInCode = new("""Language\.GetText\("([^"]+)"[,)]""");

    private readonly ArchiveManifest _manifest = ArchiveManifest.From(Archives.OpenPacked(ContentFolders.Platform))!;
    private readonly Dictionary<string, Archive> _archives = [];

    private readonly HashSet<string> _keys =
        [.. File.ReadLines(Path.Combine(ContentFolders.Packed, "Localization", "English", "Language.txt")).Select(line => line.Split(" = ")[0])];

    [Fact]
    public void Every_template_finds_its_paths_members_pictures_texts_sounds_and_clip_events()
    {
        foreach (string name in _manifest.ArchiveNames) _archives[name] = Archive.Open(PathOf(name))!;

        // Parts of the kit are checked in the templates that use them.
        Template[] templates = [.. _archives.Where(archive => archive.Key != ArchiveNames.Kit)
            .SelectMany(archive => archive.Value.Names.Select(archive.Value.Load<Template>)).OfType<Template>()];

        Assert.Contains(templates, template => template.Name == "Gallery/Controls");
        AssertNone(templates.SelectMany(FaultsOf));
    }

    [Fact]
    public void Every_text_that_the_code_asks_for_by_its_whole_key_is_written() => AssertNone(
        from file in Files.Below(Path.Combine(ContentFixture.Repository, "client"))
        from use in KeyInCode.Matches(File.ReadAllText(file))
        where !_keys.Contains(use.Groups[1].Value)
        select $"{Files.Relative(ContentFixture.Repository, file)}: \"{use.Groups[1].Value}\" has no English text");

    [Fact]
    public void The_client_and_the_tool_agree_on_what_ships_with_the_program() =>
        Assert.Equal(Client.Config.PackedAssetBundles.Order(),
            _manifest.ArchiveNames.Where(name => !name.StartsWith("assets/", StringComparison.Ordinal))
                .Where(name => File.Exists(ContentFolders.PackedArchive(name))).Order());

    private List<string> FaultsOf(Template template)
    {
        List<string> faults = [];
        List<TemplateException> unfilled = template.Check(root => faults.AddRange(ClipFaults.Below(root)));
        if (unfilled.Count > 0) return [.. unfilled.Select(fault => fault.Message)];

        foreach (TemplateValue value in template.Values.Where(value => value.Type == typeof(string)))
        {
            if (AssetChecks.IsTextKey(value) && !_keys.Contains(value.Text.Trim())) faults.Add($"{value.Place}: there is no text \"{value.Text}\"");
            if (SoundName.IsMatch(value.Text) && !HasSound(value.Text)) faults.Add($"{value.Place}: there is no sound \"{value.Text}\"");
        }
        return faults;
    }

    private bool HasSound(string name) =>
        _archives["lz4_audios"].Contains(name) || _archives["lz4_audios"].Contains(Path.GetFileNameWithoutExtension(name));

    private static string PathOf(string archive) => File.Exists(ContentFolders.PackedArchive(archive)) ? ContentFolders.PackedArchive(archive)
        : Directory.GetFiles(Path.Combine(ContentFolders.Host, "autoab", "AssetBundles", ContentFolders.Platform), archive + "-*").Single();

    private static void AssertNone(IEnumerable<string> faults)
    {
        string all = string.Join('\n', faults.Distinct());
        Assert.True(all == "", all);
    }
}
