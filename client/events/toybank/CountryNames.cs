using pb;

namespace Tidewarden.Client;

/// <summary>The country codes that the client knows, and those that the rows of the tables mean.</summary>
public static class CountryNames
{
    public const string Chaina = "cn";
    public const string Taiwan = "tw";
    public const string America = "us";
    public const string Thailand = "th";
    public const string Vietnam = "vn";
    public const string Germany = "de";
    public const string France = "fr";
    public const string Spanish = "es";
    public const string CountryEnumHead = "CountryTypeEnum";

    /// <summary>A row for all countries gives the player's own. Null for a value that has no name.</summary>
    public static string? GetCountryName(CountryTypeEnum country) =>
        country == CountryTypeEnum.All ? Global.userData.Country
        : Enum.IsDefined(country) ? Messages.NameOf(country)[CountryEnumHead.Length..].ToLowerInvariant()
        : null;

    internal static bool IsOwn(CountryTypeEnum country) => GetCountryName(country) == Global.userData.Country;
}
