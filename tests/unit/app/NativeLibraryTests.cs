using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace Tidewarden.UnitTests;

/// <summary>What a newer package may take from players whose system nobody here has: without one of these the game ends at its start.</summary>
public sealed class NativeLibraryTests
{
    private static readonly string Packages = File.ReadAllText(Path.Combine(ContentFolders.Repository, "artifacts/obj/Tidewarden/project.assets.json"));

    [Theory]
    [InlineData("win-x64")]
    [InlineData("osx(?:-arm64)?")]
    public void The_packages_have_the_same_libraries_for_every_system(string system)
    {
        string[] onLinux = LibrariesFor("linux-x64");
        Assert.NotEmpty(onLinux);
        Assert.Equal(onLinux, LibrariesFor(system));
    }

    [Fact]
    public void No_library_needs_a_newer_Linux_than_the_readme_names()
    {
        int oldest = VersionsIn(Path.Combine(ContentFolders.Repository, "README.md"), "glibc ").Single();
        Assert.Empty(Directory.GetFiles(AppContext.BaseDirectory, "*.so")
            .Where(library => VersionsIn(library, "GLIBC_").Any(version => version > oldest)).Select(Path.GetFileName));
    }

    private static string[] LibrariesFor(string system) =>
        [.. Regex.Matches(Packages, $@"runtimes/{system}/native/(?:lib)?(\w+)").Select(match => match.Groups[1].Value).Distinct().Order()];

    /// <summary>The 34 of "2.34", after a name.</summary>
    private static IEnumerable<int> VersionsIn(string file, string name) => Regex.Matches(File.ReadAllText(file, Encoding.Latin1), name + @"2\.(\d+)")
        .Select(match => int.Parse(match.Groups[1].Value, CultureInfo.InvariantCulture));
}
