namespace Tidewarden.Client;

/// <summary>Comparisons by 16-bit units, without a culture.</summary>
public static class StringExtension
{
    /// <summary>True when either text begins with the other.</summary>
    public static bool StartsWith_RawIMPL(this string a, string b) =>
        a.StartsWith(b, StringComparison.Ordinal) || b.StartsWith(a, StringComparison.Ordinal);

    /// <summary>True when either text ends with the other.</summary>
    public static bool EndsWith_RawIMPL(this string a, string b) =>
        a.EndsWith(b, StringComparison.Ordinal) || b.EndsWith(a, StringComparison.Ordinal);

    public static bool Equals_Ordinal(this string? a, string? b) => string.Equals(a, b, StringComparison.Ordinal);
}
