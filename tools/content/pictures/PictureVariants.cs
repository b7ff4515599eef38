using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Tidewarden.Content;

/// <summary>
/// One drawing in several colours, sizes or states. Each <c>variants</c> element lists choices; every combination becomes a picture,
/// with the choices' names appended to the file's and their attributes put in wherever the drawing says <c>{lip}</c> or <c>{height - 2 * lip}</c>.
/// A name is appended after a hyphen, unless it begins with a dot or an underscore; after a plus, with nothing between.
/// </summary>
internal static class PictureVariants
{
    public const string Element = "variants";

    private static readonly Regex Formula = new(@"\{([\w .*+-]+)\}");

    public static IEnumerable<(string Name, string Text)> Expand(SourceFile source, XElement root, XElement? palette)
    {
        List<XElement> groups = [.. root.Elements().Where(element => element.Name.LocalName == Element)];
        if (groups.Count == 0) return [(source.Name, source.Text)];

        IEnumerable<XElement[]> combinations = [[]];
        foreach (XElement group in groups)
        {
            XElement choices = group;
            if (group.Attribute("from")?.Value is { } id)
            {
                choices = palette?.Elements().FirstOrDefault(element => element.Attribute("id")?.Value == id)
                    ?? throw source.Error(((IXmlLineInfo)group).LineNumber, $"the palette has no variants \"{id}\"");
            }

            combinations = combinations.SelectMany(_ => choices.Elements(), (chosen, next) => (XElement[])[.. chosen, next]);
        }

        return combinations.Select(chosen => (
            source.Name + string.Concat(chosen.Attributes("name").Select(name => Suffix(name.Value))),
            Formula.Replace(source.Text, match => Evaluate(match.Groups[1].Value, chosen)
                ?? throw source.Error(source.LineAt(match.Index), $"{match.Value} names something that not every variant has"))));
    }

    private static string? Evaluate(string formula, XElement[] chosen)
    {
        string[] words = formula.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words is [var name]) return ValueOf(name);

        float sum = 0, term = 0;
        for (int i = 0; i < words.Length; i += 2)
        {
            if (!float.TryParse(ValueOf(words[i]) ?? words[i], CultureInfo.InvariantCulture, out float number)) return null;
            string sign = i == 0 ? "+" : words[i - 1];
            if (sign == "*") term *= number;
            else
            {
                sum += term;
                term = sign == "-" ? -number : number;
            }
        }
        return (sum + term).ToString(CultureInfo.InvariantCulture);

        string? ValueOf(string word) => chosen.Attributes().LastOrDefault(attribute => attribute.Name.LocalName == word)?.Value;
    }

    private static string Suffix(string name) => name switch
    {
        "" or ['.' or '_', ..] => name,
        ['+', .. var joined] => joined,
        _ => "-" + name,
    };
}
