using System.Text.RegularExpressions;

namespace Tidewarden.Client;

/// <summary>Finds the tags of a rich text.</summary>
public static partial class RichTextContentParser
{
    private const string EndStr = "</material>", Underline = "underline";

    [GeneratedRegex(@"<quadType=([^>\s]+)([^>]*)/>")]
    private static partial Regex Quad { get; }

    [GeneratedRegex("</*material[^>]*>")]
    private static partial Regex Material { get; }

    [GeneratedRegex(@"<material=([^>\s]+)([^>]*)>")]
    private static partial Regex OpeningMaterial { get; }

    /// <summary>The quad tags of a text as a caller writes it, each with its place in that text.</summary>
    public static IEnumerable<QuadTag> ParseQuads(string originText)
    {
        foreach (Match match in Quad.Matches(originText))
        {
            var quad = new QuadTag(match.Groups[1].Value, match.Index..(match.Index + match.Length));
            quad.SetValues(match.Groups[2].Value);
            yield return quad;
        }
    }

    /// <summary>The underlines of a displayed text, in the order in which they close. Empty and unclosed ones make nothing.</summary>
    public static void Parse(string richText, out List<RichTextUnderlineTag> tags)
    {
        tags = [];
        Stack<Match> open = [];
        foreach (Match match in Material.Matches(richText))
        {
            if (match.Value != EndStr) open.Push(match);
            else if (open.TryPop(out Match? opening) && Read(opening, match.Index - 1) is { } tag) tags.Add(tag);
        }
    }

    private static RichTextUnderlineTag? Read(Match opening, int end)
    {
        int start = opening.Index + opening.Length;
        GroupCollection parts = OpeningMaterial.Match(opening.Value).Groups;
        if (end < start || parts[1].Value != Underline) return null;
        var tag = new RichTextUnderlineTag { start = start, end = end };
        tag.SetValues(parts[2].Value);
        return tag;
    }
}
