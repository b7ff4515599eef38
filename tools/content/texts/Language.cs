namespace Tidewarden.Content;

/// <param name="Name">As the client and the localisation record call it.</param>
/// <param name="Folder">Its folder of <c>content/texts/</c>.</param>
internal sealed record Language(string Name, string Folder)
{
    public static readonly Language English = new("English", "en");
    public static readonly Language Thai = new("Thai", "th");

    /// <summary>A device whose language is missing from the record could not sign in, so all are always published.</summary>
    public static readonly IReadOnlyList<Language> All =
    [
        English, new("ChineseTraditional", "zh-TW"), new("German", "de"), new("Chinese", "zh-CN"), new("French", "fr"),
        new("Spanish", "es"), Thai, new("Vietnamese", "vi"), new("Indonesian", "id"),
    ];
}
