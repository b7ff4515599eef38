using System.Globalization;

namespace Tidewarden.Client;

/// <summary>How much better an offer is, in words.</summary>
internal static class OfferTexts
{
    /// <summary>Cut, not rounded; 0.29 is a hair under 29 hundredths as a double.</summary>
    public static int Percent(double rate) => (int)(rate * 100 + 1e-9);

    public static string More(string key, double rate) => Language.GetText(key, Percent(rate));

    /// <summary>In Chinese a discount is told as the tenths of the price that are left.</summary>
    public static string Discount(string key, double rate, string tenthsFormat = "0.#") =>
        LanguageController.IsCurrentAlphabeticLanguage()
            ? Language.GetText(key, Percent(rate))
            : Language.GetText(key, ((1 - rate) * 10).ToString(tenthsFormat, CultureInfo.InvariantCulture));

    public static string Flag(FlagType flag) => Language.GetText($"UI.shop.flag{(int)flag}");
}
