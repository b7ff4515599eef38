using SkiaSharp;

namespace Tidewarden.Engine;

/// <summary>One picture of a glyph. Size and stroke are in quarter pixels.</summary>
/// <param name="Stroke">How far the shape is grown on every side: an outline, or bold.</param>
/// <param name="Phase">Quarter pixels that the pen stands right of a whole pixel.</param>
internal readonly record struct GlyphKey(Font Font, ushort Glyph, ushort Size, ushort Stroke, byte Phase);

/// <summary>Draws single glyphs as coverage, a byte a pixel.</summary>
internal sealed class GlyphPainter
{
    public const int LargestSide = 512;

    /// <summary>How far bold letters are grown on every side, in text sizes.</summary>
    public const float BoldStroke = 0.015f;

    private readonly SKBitmap _bitmap = new(new SKImageInfo(LargestSide, LargestSide, SKColorType.Alpha8, SKAlphaType.Premul));
    private readonly SKCanvas _canvas;
    private readonly SKTextBlobBuilder _builder = new();

    // Slight hinting moves edges up or down to whole pixels and leaves the widths, which the layout owns, alone.
    private readonly SKFont _font = new() { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.Slight };
    private readonly SKPaint _paint = new() { IsAntialias = true, Color = SKColors.White, StrokeJoin = SKStrokeJoin.Round };

    public GlyphPainter() => _canvas = new SKCanvas(_bitmap);

    public ReadOnlySpan<byte> Row(int y, int width) => _bitmap.GetPixelSpan().Slice(y * _bitmap.RowBytes, width);

    /// <summary>
    /// Draws into the top left corner. Returns where that picture lies from the pen, y down; empty for a glyph without ink.
    /// </summary>
    public SKRectI Paint(GlyphKey key)
    {
        _font.Typeface = key.Font.Typeface;
        _font.Size = key.Size / 4f;
        ReadOnlySpan<ushort> glyph = [key.Glyph];
        _font.MeasureText(glyph, out SKRect ink);
        if (ink.IsEmpty) return SKRectI.Empty;

        float stroke = key.Stroke / 4f, phase = key.Phase / 4f;
        ink.Offset(phase, 0);
        ink.Inflate(stroke + 1, stroke + 1);
        SKRectI area = SKRectI.Ceiling(ink, outwards: true);
        if (area.Width > LargestSide || area.Height > LargestSide) return SKRectI.Empty;

        _builder.AddRun(glyph, _font);
        using SKTextBlob? blob = _builder.Build();
        _canvas.Save();
        _canvas.ClipRect(SKRect.Create(area.Width, area.Height));
        _canvas.Clear();
        _paint.Style = stroke > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        _paint.StrokeWidth = stroke * 2;
        _canvas.DrawText(blob, phase - area.Left, -area.Top, _paint);
        _canvas.Restore();
        return area;
    }
}
