namespace Tidewarden.Wire;

/// <summary>The languages that the game speaks.</summary>
/// <param name="Name">As settings, records and published tables call it.</param>
/// <param name="Tag">As the client names it at the login.</param>
/// <param name="Folder">Its folder of <c>content/texts/</c>.</param>
/// <param name="DateForm">How it writes a date. The system is not asked, as it may know no language at all.</param>
/// <param name="TimeForm">How it writes a time of day.</param>
public sealed record GameLanguage(string Name, string Tag, string Folder, string DateForm, string TimeForm)
{
    public static readonly GameLanguage English = new("English", "en-US", "en", "M/d/yyyy", "h:mm tt");
    public static readonly GameLanguage Thai = new("Thai", "th-TH", "th", "d/M/yyyy", "HH:mm");

    public static readonly IReadOnlyList<GameLanguage> All =
    [
        English,
        new("ChineseTraditional", "zh-TW", "zh-TW", "yyyy/M/d", "tth:mm"),
        new("German", "de-DE", "de", "dd.MM.yyyy", "HH:mm"),
        new("Chinese", "zh-CN", "zh-CN", "yyyy/M/d", "HH:mm"),
        new("French", "fr-FR", "fr", "dd/MM/yyyy", "HH:mm"),
        new("Spanish", "es-ES", "es", "d/M/yyyy", "H:mm"),
        Thai,
        new("Vietnamese", "vi-VN", "vi", "dd/MM/yyyy", "HH:mm"),
        new("Indonesian", "id-ID", "id", "dd/MM/yyyy", "HH.mm"),
    ];
}
