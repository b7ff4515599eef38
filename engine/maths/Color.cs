using System.Globalization;

namespace Tidewarden.Engine;

/// <summary>A colour with channels from 0 to 1, not multiplied by its alpha.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>From 0xRRGGBB.</summary>
    public static Color Hex(uint rgb, float alpha = 1) => new((rgb >> 16 & 255) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f, alpha);

    public static Color Bytes(int r, int g, int b, int a = 255) => new(r / 255f, g / 255f, b / 255f, a / 255f);

    public static Color Lerp(Color a, Color b, float t) =>
        new(float.Lerp(a.R, b.R, t), float.Lerp(a.G, b.G, t), float.Lerp(a.B, b.B, t), float.Lerp(a.A, b.A, t));

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>Reads "#RRGGBB", "#RRGGBBAA", "white", "black" or "clear", each with an optional opacity: "#081A3C 66%".</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = default;
        text = text.Trim();
        float opacity = 1;
        int space = text.IndexOf(' ');
        if (space > 0)
        {
            if (text[^1] != '%' || !float.TryParse(text[space..^1], CultureInfo.InvariantCulture, out opacity)) return false;
            opacity /= 100;
            text = text[..space];
        }

        if (text is "white") color = White;
        else if (text is "black") color = Black;
        else if (text is "clear") color = Clear;
        else if (text.Length is 7 or 9 && text[0] == '#' && uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, null, out uint bits))
            color = text.Length == 7 ? Hex(bits) : Hex(bits >> 8, (bits & 255) / 255f);
        else return false;

        color = color.WithAlpha(color.A * opacity);
        return true;
    }

    public static Color Parse(string text) => TryParse(text, out Color color) ? color : throw new FormatException($"\"{text}\" is no colour");
}
