using System.Globalization;
using System.Text.RegularExpressions;

namespace Tidewarden.Client;

public enum RichTextTagType { None, Underline, Quad }

/// <summary>A piece of markup that <see cref="RichText"/> adds to that of the engine.</summary>
public abstract partial class RichTextTag
{
    /// <summary>Positions in the displayed string.</summary>
    public int start, end;

    public abstract RichTextTagType tagType { get; }

    [GeneratedRegex(@"(\w+)=([^\s]+)")]
    private static partial Regex Attribute { get; }

    /// <summary>An unknown key, or a value that cannot be read, changes nothing.</summary>
    public abstract void SetValue(string key, string value);

    internal void SetValues(string attributes)
    {
        foreach (Match match in Attribute.Matches(attributes)) SetValue(match.Groups[1].Value, match.Groups[2].Value);
    }

    private protected static float NumberOr(float otherwise, string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) && float.IsFinite(number) ? number : otherwise;
}

/// <summary><c>&lt;material=underline c=#0175E2 h=2 n=Event p=parameter&gt;</c>. Its start and end are the first and last character inside.</summary>
public sealed class RichTextUnderlineTag : RichTextTag
{
    public Color color = Color.White;
    public float height = 1;
    public string? eventName, eventParameter;

    public override RichTextTagType tagType => RichTextTagType.Underline;

    public override void SetValue(string key, string value)
    {
        if (key == "c") color = Text.TagColor(value) ?? color;
        else if (key == "h") height = NumberOr(height, value);
        else if (key == "n") eventName = value;
        else if (key == "p") eventParameter = value;
    }
}
