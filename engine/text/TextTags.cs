using System.Globalization;

namespace Tidewarden.Engine;

/// <summary>
/// Reads the tags <c>color</c>, <c>size</c>, <c>b</c>, <c>quad</c> and <c>material</c>. A tag that is never closed holds to the end;
/// whatever else stands in angle brackets is ordinary text.
/// </summary>
internal sealed class TextTags
{
    private const float LargestSize = 500;

    private readonly Stack<Color> _colors = new();
    private readonly Stack<float> _sizes = new();
    private int _bold;

    public void Read(ReadOnlySpan<char> text, in TextSettings settings, Span<Letter> letters)
    {
        _colors.Clear();
        _sizes.Clear();
        _bold = 0;
        for (int i = 0; i < text.Length; i++)
        {
            var letter = new Letter { Size = _sizes.TryPeek(out float size) ? size : settings.Size, Bold = _bold > 0 };
            letter.Colored = _colors.TryPeek(out letter.Color);
            int length = settings.Tags && text[i] == '<' ? text[(i + 1)..].IndexOfAny('<', '>') : -1;
            if (length > 0 && text[i + 1 + length] == '>' && Apply(text.Slice(i + 1, length), ref letter))
            {
                letters[i] = letter;
                letters.Slice(i + 1, length + 1).Fill(new Letter { Kind = LetterKind.Hidden });
                i += length + 1;
                continue;
            }
            letter.Kind = KindOf(text[i]);
            letters[i] = letter;
        }
    }

    private static LetterKind KindOf(char c) => c switch
    {
        '\n' => LetterKind.NewLine,
        ' ' or '\t' or '\u200B' or '\u3000' => LetterKind.Space,
        _ => char.IsControl(c) ? LetterKind.Hidden : LetterKind.Ink,
    };

    private bool Apply(ReadOnlySpan<char> tag, ref Letter letter)
    {
        letter.Kind = LetterKind.Hidden;
        if (tag is "b") _bold++;
        else if (tag is "/b") _bold = Math.Max(0, _bold - 1);
        else if (tag is "/color") _colors.TryPop(out _);
        else if (tag is "/size") _sizes.TryPop(out _);
        else if (tag.StartsWith("color=")) _colors.Push(ColorOf(tag[6..].Trim("\"' ")) ?? Color.White);
        else if (tag.StartsWith("size="))
            _sizes.Push(Math.Min(Positive(tag[5..].Trim("\"' "), letter.Size), LargestSize));
        else if (tag.StartsWith("quad ") && tag[^1] == '/')
        {
            float size = Attribute(tag[..^1], " size=", letter.Size);
            letter.Kind = LetterKind.Quad;
            letter.Advance = size * Attribute(tag[..^1], " width=", 1);
            letter.Size = size * Attribute(tag[..^1], " height=", 1);
        }
        else return tag is "/material" || tag.StartsWith("material=");
        return true;
    }

    private static float Attribute(ReadOnlySpan<char> tag, string key, float otherwise)
    {
        int start = tag.IndexOf(key);
        if (start < 0) return otherwise;
        ReadOnlySpan<char> rest = tag[(start + key.Length)..];
        int end = rest.IndexOf(' ');
        return Positive(end < 0 ? rest : rest[..end], otherwise);
    }

    private static float Positive(ReadOnlySpan<char> text, float otherwise) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out float value) && value > 0 && float.IsFinite(value) ? value : otherwise;

    public static Color? ColorOf(ReadOnlySpan<char> text) => text switch
    {
        "red" => Color.Hex(0xFF0000),
        "green" => Color.Hex(0x008000),
        "blue" => Color.Hex(0x0000FF),
        "yellow" => Color.Hex(0xFFFF00),
        "orange" => Color.Hex(0xFFA500),
        "grey" => Color.Hex(0x808080),
        ['#', char r, char g, char b] => ColorOf(['#', r, r, g, g, b, b]),
        _ => Color.TryParse(text, out Color color) ? color : null,
    };
}
