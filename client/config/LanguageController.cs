using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Which language the client speaks.</summary>
public static class LanguageController
{
    public static CultureInfo CurrentCultureInfo => CultureInfo.InvariantCulture;

    public static bool IsCurrentAlphabeticLanguage() => true;

    public static string GetCurrentServerLanguageKey() => "en-US";
}
