using System.Runtime.InteropServices;
using System.Text;
using HarfBuzzSharp;
using SkiaSharp;

namespace Tidewarden.Engine;

/// <summary>A typeface. Its measures are fractions of the text size, so one shaping serves all sizes. May be read on any thread.</summary>
[Asset(".ttf")]
public sealed class Font
{
    private readonly byte[] _bytes;
    private SKTypeface? _typeface;
    private FallbackFont[] _fallbacks = [];

    public Font(string name, ReadOnlySpan<byte> bytes)
    {
        Name = name;
        // HarfBuzz and Skia both read these bytes in place, so they must never move.
        _bytes = GC.AllocateUninitializedArray<byte>(bytes.Length, pinned: true);
        bytes.CopyTo(_bytes);
        using var blob = new Blob(Marshal.UnsafeAddrOfPinnedArrayElement(_bytes, 0), _bytes.Length, MemoryMode.ReadOnly);
        using var face = new Face(blob, 0);
        if (face.GlyphCount == 0) throw new InvalidDataException($"'{name}' is not a font.");

        Shapes = new HarfBuzzSharp.Font(face);
        Shapes.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        Unit = 1f / face.UnitsPerEm;
        CapHeight = Shapes.OpenTypeMetrics.TryGetPosition(OpenTypeMetricsTag.CapHeight, out int cap) && cap > 0 ? cap * Unit : 0.7f;
    }

    public string Name { get; }

    public float CapHeight { get; }

    /// <summary>Asked in order for the characters that this font lacks. Setting it lays out every text anew.</summary>
    public IReadOnlyList<FallbackFont> Fallbacks
    {
        get => _fallbacks;
        set
        {
            _fallbacks = [.. value];
            Revision++;
        }
    }

    /// <summary>Grows whenever the same string may come out differently than before.</summary>
    internal static int Revision { get; private set; }

    internal float Unit { get; }

    internal HarfBuzzSharp.Font Shapes { get; }

    internal SKTypeface Typeface => _typeface ??= OpenTypeface();

    public static Font Read(AssetFile file) => new(file.Name, file.Bytes);

    public bool Has(int codePoint) => Shapes.TryGetNominalGlyph(codePoint, out _);

    /// <summary>Whether this font or a fallback has every character.</summary>
    public bool CanDraw(string text) =>
        text.EnumerateRunes().All(rune => Has(rune.Value) || FallbackFor(rune.Value) is not null || Rune.IsControl(rune));

    /// <summary>How far one character on its own moves the pen, in points; fallbacks count.</summary>
    public float Advance(int codePoint, float size)
    {
        FallbackFont? fallback = FallbackFor(codePoint);
        Font font = fallback?.Font ?? this;
        font.Shapes.TryGetNominalGlyph(codePoint, out uint glyph);
        return font.Shapes.GetHorizontalGlyphAdvance(glyph) * font.Unit * size * (fallback?.Scale ?? 1);
    }

    /// <summary>Null where this font draws the character itself, or nobody can.</summary>
    internal FallbackFont? FallbackFor(int codePoint)
    {
        if (Has(codePoint)) return null;
        foreach (FallbackFont fallback in _fallbacks)
            if (fallback.Font?.Has(codePoint) == true) return fallback;
        return null;
    }

    /// <summary>The first typeface of a process has every font of the system looked at.</summary>
    [WarmUp]
    private static void WarmUp() => _ = SKTypeface.Default;

    private SKTypeface OpenTypeface()
    {
        using SKData data = SKData.Create(Marshal.UnsafeAddrOfPinnedArrayElement(_bytes, 0), _bytes.Length);
        return SKTypeface.FromData(data) ?? throw new InvalidDataException($"The font '{Name}' cannot be drawn.");
    }
}
