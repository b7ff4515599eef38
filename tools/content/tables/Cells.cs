using System.Globalization;

namespace Tidewarden.Content;

/// <summary>Reads the values that a cell can hold. What does not fit throws a <see cref="FormatException"/> that says why.</summary>
internal static class Cells
{
    /// <summary>The items of a list: commas inside braces, brackets and quotes do not count.</summary>
    public static List<string> Items(string text)
    {
        var items = new List<string>();
        int depth = 0, start = 0;
        bool quoted = false;
        for (int i = 0; i < text.Length; i++)
        {
            if (text[i] == '"') quoted = !quoted;
            else if (quoted) continue;
            else if (text[i] is '{' or '[') depth++;
            else if (text[i] is '}' or ']') depth--;
            else if (text[i] == ',' && depth == 0)
            {
                items.Add(text[start..i].Trim());
                start = i + 1;
            }
        }
        if (depth != 0 || quoted) throw new FormatException($"a bracket or quote is not closed in {text}");
        if (items.Count > 0 || text.Trim() != "") items.Add(text[start..].Trim());
        return items;
    }

    /// <summary>The items of a list that may stand in square brackets.</summary>
    public static List<string> List(string text) => Items(text is ['[', .. var inner, ']'] ? inner : text);

    /// <summary>The members of <c>{name: value, ...}</c>.</summary>
    public static IEnumerable<(string Name, string Value)> Members(string text) => text is ['{', .. var inner, '}']
        ? Items(inner).Select(item => item.Split(':', 2, StringSplitOptions.TrimEntries) is [var name, var value]
            ? (Text(name), value) : throw new FormatException($"expected name: value, not \"{item}\""))
        : throw new FormatException($"expected {{name: value, ...}}, not \"{text}\"");

    public static string Text(string text) => (text is ['"', .. var inner, '"'] ? inner : text).Replace("\\n", "\n");

    public static bool Flag(string text) => text switch
    {
        "true" or "1" => true,
        "false" or "0" => false,
        _ => throw new FormatException($"\"{text}\" is neither true nor false"),
    };

    public static T Whole<T>(string text) where T : IBinaryInteger<T>, IMinMaxValue<T> =>
        T.TryParse(text.Replace("_", ""), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out T? value) ? value
            : throw new FormatException($"\"{text}\" is no whole number from {T.MinValue} to {T.MaxValue}");

    public static double Real(string text) =>
        double.TryParse(text.Replace("_", ""), NumberStyles.Float, CultureInfo.InvariantCulture, out double value) && double.IsFinite(value) ? value
            : throw new FormatException($"\"{text}\" is no number");
}
