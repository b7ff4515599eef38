using Tidewarden.Wire;

namespace Tidewarden.Content;

/// <param name="Name">As the client and the localisation record call it.</param>
/// <param name="Folder">Its folder of <c>content/texts/</c>.</param>
internal sealed record Language(string Name, string Folder)
{
    public static readonly Language English = new("English", "en");
    public static readonly Language Thai = new("Thai", "th");

    /// <summary>A device whose language is missing from the record could not sign in, so all are always published.</summary>
    public static readonly IReadOnlyList<Language> All = [.. GameLanguage.All.Select(known => new Language(known.Name, known.Folder))];
}
