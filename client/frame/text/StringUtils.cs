using System.Globalization;
using System.Text;

namespace Tidewarden.Client;

/// <summary>Fills composite patterns through one builder a thread. Numbers are written with "." unless a culture is given.</summary>
public static class StringUtils
{
    [ThreadStatic] private static StringBuilder? s_CachedStringBuilder;

    public static string Format(string? pattern, object? arg0) => Fill(null, pattern, [arg0]);

    public static string Format(string? pattern, object? arg0, object? arg1) => Fill(null, pattern, [arg0, arg1]);

    public static string Format(string? pattern, object? arg0, object? arg1, object? arg2) => Fill(null, pattern, [arg0, arg1, arg2]);

    public static string Format(string? pattern, params object?[]? args) => args == null ? "" : Fill(null, pattern, args);

    public static string Format(IFormatProvider culture, string? pattern, params object?[]? args) =>
        args == null ? "" : Fill(culture, pattern, args);

    private static string Fill(IFormatProvider? culture, string? pattern, ReadOnlySpan<object?> args)
    {
        if (pattern == null) return "";
        // Taken out while in use: an argument's ToString may format too.
        StringBuilder builder = s_CachedStringBuilder ?? new StringBuilder(1024);
        s_CachedStringBuilder = null;
        string text = builder.Clear().AppendFormat(culture ?? CultureInfo.InvariantCulture, pattern, args).ToString();
        s_CachedStringBuilder = builder;
        return text;
    }
}
