using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Tidewarden.Engine;

/// <summary>Turns characters into glyphs, one run of a single font and script at a time.</summary>
internal sealed class Shaper
{
    // A ligature would swallow the caret's places, and with outlines it reads as a blot.
    private static readonly Feature NoLigatures = new(new Tag('l', 'i', 'g', 'a'), 0);

    private readonly Buffer _buffer = new();
    private readonly UnicodeFunctions _unicode = UnicodeFunctions.Default;

    /// <summary>Fills in the letters' advances and adds their glyphs.</summary>
    public void Shape(ReadOnlySpan<char> text, in TextSettings settings, Span<Letter> letters, List<ShapedGlyph> glyphs)
    {
        Font main = settings.Font!;
        int start = 0;
        while (start < text.Length)
        {
            if (!IsShaped(text[start], letters[start]))
            {
                if (text[start] == '\t') letters[start].Advance = 4 * main.Advance(' ', letters[start].Size);
                start++;
                continue;
            }

            FallbackFont? fallback = main.FallbackFor(CodePointAt(text, start, out _));
            int end = EndOfRun(text, letters, start, main, fallback);
            ShapeRun(text, start, end, fallback, settings, letters, glyphs);
            start = end;
        }
    }

    private static bool IsShaped(char c, in Letter letter) =>
        letter.Kind is LetterKind.Ink or LetterKind.Space && c is not ('\t' or '\u200B');

    // Kerning would let outlines close the gap between two words, and move a number as it counts.
    private static bool StandsApart(char c, in TextSettings settings) => c == ' ' || (settings.EvenDigits && char.IsAsciiDigit(c));

    private static int CodePointAt(ReadOnlySpan<char> text, int index, out int length)
    {
        Rune.DecodeFromUtf16(text[index..], out Rune rune, out length);
        return rune.Value;
    }

    private int EndOfRun(ReadOnlySpan<char> text, Span<Letter> letters, int start, Font main, FallbackFont? fallback)
    {
        uint common = Script.Common, script = common;
        int end = start;
        while (end < text.Length && IsShaped(text[end], letters[end]))
        {
            int codePoint = CodePointAt(text, end, out int length);
            bool isMark = CharUnicodeInfo.GetUnicodeCategory(codePoint) is UnicodeCategory.NonSpacingMark or UnicodeCategory.Format;
            if (!isMark)
            {
                if (end > start && main.FallbackFor(codePoint) != fallback) break;
                uint own = _unicode.GetScript(codePoint);
                if (script == common) script = own;
                else if (own != script && own != common) break;
            }
            end += length;
        }
        return end;
    }

    private unsafe void ShapeRun(ReadOnlySpan<char> text, int start, int end, FallbackFont? fallback, in TextSettings settings,
        Span<Letter> letters, List<ShapedGlyph> glyphs)
    {
        Font font = fallback?.Font ?? settings.Font!;
        _buffer.ClearContents();
        _buffer.AddUtf16(text[start..end]);
        _buffer.Direction = Direction.LeftToRight;
        _buffer.GuessSegmentProperties();
        Feature feature = NoLigatures;
        hb_shape(font.Shapes.Handle, _buffer.Handle, &feature, 1);

        for (int i = start; i < end; i++)
        {
            if (letters[i].Kind == LetterKind.Ink) letters[i].Kind = LetterKind.Joined;
            letters[i].LineHeight = fallback?.LineHeight ?? 0;
        }

        ReadOnlySpan<GlyphInfo> infos = _buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> places = _buffer.GetGlyphPositionSpan();
        for (int g = 0; g < infos.Length; g++)
        {
            int index = start + (int)infos[g].Cluster;
            ref Letter letter = ref letters[index];
            if (letter.Kind == LetterKind.Joined) letter.Kind = LetterKind.Ink;
            float size = letter.Size * (fallback?.Scale ?? 1), unit = size * font.Unit;
            var offset = new Vector2(letter.Advance + places[g].XOffset * unit, places[g].YOffset * unit);
            float advance = places[g].XAdvance * unit;
            bool nextStandsApart = index + 1 < end && StandsApart(text[index + 1], settings);
            if (advance > 0 && (nextStandsApart || StandsApart(text[index], settings)))
                advance = font.Shapes.GetHorizontalGlyphAdvance(infos[g].Codepoint) * unit;
            if (settings.EvenDigits && char.IsAsciiDigit(text[index]))
            {
                offset.X = (settings.DigitCell * letter.Size - advance) / 2;
                advance = settings.DigitCell * letter.Size;
            }
            if (letter.Bold && advance > 0) advance += 2 * GlyphPainter.BoldStroke * size;
            letter.Advance += advance;
            if (letter.Kind == LetterKind.Ink)
                glyphs.Add(new ShapedGlyph(font, (ushort)infos[g].Codepoint, index, size, offset));
        }
    }

    // The package's own call copies the features into a new array every time.
    [DllImport("libHarfBuzzSharp")]
    private static extern unsafe void hb_shape(IntPtr font, IntPtr buffer, Feature* features, uint count);
}
