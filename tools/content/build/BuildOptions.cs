namespace Tidewarden.Content;

/// <param name="Repository">The folder with <c>content/</c> and the code.</param>
/// <param name="Output">Gets <c>packed/</c>, <c>host/</c> and <c>server/</c>.</param>
/// <param name="Cache">Where expensive results are kept.</param>
internal sealed record BuildOptions(string Repository, string Output, string Cache)
{
    public const string CacheSetting = "TIDEWARDEN_CONTENT_CACHE";

    public string Content { get; init; } = Path.Combine(Repository, "content");

    /// <summary>The game's assembly, whose components and windows the templates are checked against.</summary>
    public string? Client { get; init; }

    /// <summary>A text that a language lacks is a fault; else it stays English there.</summary>
    public bool WholeLanguages { get; init; }

    public static string UserCache
    {
        get
        {
            string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
            string caches = OperatingSystem.IsWindows() ? Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData)
                : OperatingSystem.IsMacOS() ? Path.Combine(home, "Library", "Caches")
                : Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } named ? named
                : home == "" ? Path.GetTempPath() : Path.Combine(home, ".cache");

            // Windows does not tell "tidewarden" from "Tidewarden", the folder of the saved game.
            return Path.Combine(caches, OperatingSystem.IsWindows() ? "tidewarden-build" : "tidewarden", "content");
        }
    }
}
