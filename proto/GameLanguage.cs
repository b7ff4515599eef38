namespace Tidewarden.Wire;

/// <summary>The languages that the game speaks.</summary>
/// <param name="Name">As settings, records and published tables call it.</param>
/// <param name="Tag">As the client names it at the login.</param>
/// <param name="Folder">Its folder of <c>content/texts/</c>.</param>
public sealed record GameLanguage(string Name, string Tag, string Folder)
{
    public static readonly GameLanguage English = new("English", "en-US", "en"), Thai = new("Thai", "th-TH", "th");

    public static readonly IReadOnlyList<GameLanguage> All =
    [
        English, new("ChineseTraditional", "zh-TW", "zh-TW"), new("German", "de-DE", "de"),
        new("Chinese", "zh-CN", "zh-CN"), new("French", "fr-FR", "fr"), new("Spanish", "es-ES", "es"), Thai,
        new("Vietnamese", "vi-VN", "vi"), new("Indonesian", "id-ID", "id"),
    ];
}
