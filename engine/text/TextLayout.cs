using System.Runtime.InteropServices;

namespace Tidewarden.Engine;

/// <summary>A glyph where it is drawn: the pen on its baseline, and its size after shrinking.</summary>
internal record struct PlacedGlyph(Font Font, ushort Id, Vector2 Pen, float Size, bool Bold, Color? Color, float Baseline, float Capitals);

/// <summary>
/// Shapes a string, measures it and places it in a box. It needs no window, and allocates only when a string is longer
/// than any that it had before. Main thread only.
/// </summary>
public sealed class TextLayout
{
    private const float SmallestScale = 0.4f;

    // Sizes come in steps, so that texts of nearly one length share their glyphs in the atlas.
    private const float ScaleStep = 0.025f;

    // A character's box, in text sizes from the baseline.
    private const float BoxAbove = 0.86f, BoxBelow = 0.14f;

    private static readonly TextTags Tags = new();
    private static readonly Shaper Shaper = new();
    private static readonly TextLines Trial = new();
    private static readonly List<ShapedGlyph> EllipsisGlyphs = [];

    private readonly TextLines _lines = new();
    private readonly List<ShapedGlyph> _shaped = [];
    private readonly List<PlacedGlyph> _placed = [];
    private Letter[] _letters = [];
    private Box[] _boxes = new Box[1];
    private TextSettings _settings;
    private int _length;

    /// <summary>Of the longest line when nothing wraps or shrinks.</summary>
    public float PreferredWidth { get; private set; }

    /// <summary>What <see cref="Place"/> shrank the text to: 1 or less.</summary>
    public float Scale { get; private set; } = 1;

    /// <summary>The lines that <see cref="Place"/> shows.</summary>
    public int LineCount { get; private set; }

    /// <summary>Whether <see cref="Place"/> left something out.</summary>
    public bool IsCut { get; private set; }

    /// <summary>
    /// After <see cref="Place"/>, a box for every UTF-16 unit of the string and a closing one where the next would stand.
    /// The characters of tags, marks and what is cut off have boxes of no size; the first character of a quad tag has the quad's.
    /// </summary>
    public ReadOnlySpan<Box> Boxes => _boxes.AsSpan(0, _length + 1);

    internal ReadOnlySpan<PlacedGlyph> Glyphs => CollectionsMarshal.AsSpan(_placed);

    private Span<Letter> Letters => _letters.AsSpan(0, _length);

    /// <summary>Without a font the text counts as empty.</summary>
    public void Shape(ReadOnlySpan<char> text, in TextSettings settings)
    {
        _settings = settings;
        _length = text.Length;
        if (_letters.Length < _length)
        {
            _letters = new Letter[Math.Max(16, _length * 3 / 2)];
            _boxes = new Box[_letters.Length + 1];
        }
        _shaped.Clear();
        PreferredWidth = 0;
        if (settings.Font == null) return;

        Tags.Read(text, settings, Letters);
        Shaper.Shape(text, settings, Letters, _shaped);
        LineBreaks.Mark(text, Letters);
        Trial.Break(Letters, settings, float.PositiveInfinity);
        PreferredWidth = Trial.Width;
    }

    /// <summary>At full size, in a box of this width.</summary>
    public float PreferredHeight(float width)
    {
        if (_settings.Font == null) return 0;
        Trial.Break(Letters, _settings, _settings.Wrap && width > 0 ? width : float.PositiveInfinity);
        return Trial.Height;
    }

    /// <summary>A box of no width only says where the text is aligned to: nothing wraps, shrinks or is cut.</summary>
    public void Place(Box box)
    {
        _placed.Clear();
        Array.Clear(_boxes, 0, _length + 1);
        Scale = 1;
        LineCount = 0;
        IsCut = false;
        if (_settings.Font == null) return;

        bool bounded = box.Width > 0;
        if (bounded && _settings.Fit) Shrink(box.Size);
        else _lines.Break(Letters, _settings, bounded && _settings.Wrap ? box.Width : float.PositiveInfinity);

        bool cuts = bounded && _settings.Overflow != TextOverflow.Spill;
        float height = 0;
        for (; LineCount < _lines.Count; LineCount++)
        {
            float more = height + _lines[LineCount].Above + _lines[LineCount].Below;
            if (cuts && LineCount > 0 && !FitsHeight(more, box.Height)) break;
            height = more;
        }

        float top = box.Max.Y - (box.Height - height * Scale) * _settings.Align.Share().Y;
        int nextGlyph = 0;
        Vector2 pen = default;
        for (int i = 0; i < LineCount; i++)
        {
            TextLine line = _lines[i];
            bool moreFollows = i == LineCount - 1 && LineCount < _lines.Count;
            bool shorten = cuts && (moreFollows || line.Width * Scale > box.Width + TextLines.Slack);
            pen = PlaceLine(line, box, top - line.Above * Scale, shorten, ref nextGlyph);
            top -= (line.Above + line.Below) * Scale;
        }
        _boxes.AsSpan(_lines[LineCount - 1].End.._length).Fill(Box.Between(pen, pen));
        _boxes[_length] = CharacterBox(pen, 0, _settings.Size);
    }

    /// <summary>False inside a cluster (a letter with its marks, a surrogate pair), where no caret may stand.</summary>
    public bool IsBoundary(int index) => index <= 0 || index >= _length || _letters[index].Kind != LetterKind.Joined;

    private void Shrink(Vector2 room)
    {
        if (!_settings.Wrap)
        {
            float oneLine = PreferredWidth <= room.X + TextLines.Slack ? 1 : MathF.Floor(room.X / PreferredWidth / ScaleStep) * ScaleStep;
            Scale = _settings.MinScale;
            if (oneLine < _settings.MinScale - ScaleStep / 2)
            {
                // Text that may be cut stops shrinking here; the rest stays whole at any price.
                bool staysWhole = _settings.Overflow == TextOverflow.Spill;
                if (staysWhole && ShrinkWrapped(room, Math.Max(oneLine, SmallestScale))) return;
                oneLine = staysWhole ? Math.Max(oneLine, SmallestScale) : _settings.MinScale;
            }
            Scale = oneLine;
            _lines.Break(Letters, _settings, float.PositiveInfinity);
        }
        else ShrinkWrapped(room, _settings.MinScale);
    }

    private bool ShrinkWrapped(Vector2 room, float least)
    {
        for (; ; Scale = Math.Max(least, Scale - ScaleStep))
        {
            _lines.Break(Letters, _settings, room.X / Scale);
            if (!_lines.SplitsWord && (_lines.Count == 1 || FitsHeight(_lines.Height, room.Y))) return true;
            if (Scale <= least) return false;
        }
    }

    // The air above the first line and below the last may hang over.
    private bool FitsHeight(float height, float room) =>
        (height - _settings.Size * Math.Max(0, _settings.LineHeight - 1)) * Scale <= room + TextLines.Slack;

    private Vector2 PlaceLine(TextLine line, Box box, float baseline, bool shorten, ref int nextGlyph)
    {
        int end = line.End;
        float width = line.Width, ellipsis = 0;
        if (shorten)
        {
            IsCut = true;
            if (_settings.Overflow == TextOverflow.Ellipsis) ellipsis = ShapeEllipsis(box.Width / Scale);
            (end, width) = LongestStart(line, box.Width / Scale - ellipsis);
        }

        var pen = new Vector2(box.Min.X + (box.Width - (width + ellipsis) * Scale) * _settings.Align.Share().X, baseline);
        Letter last = default;
        for (int i = line.Start; i < line.End; i++)
        {
            ref readonly Letter letter = ref _letters[i];
            for (; nextGlyph < _shaped.Count && _shaped[nextGlyph].Letter <= i; nextGlyph++)
                if (i < end) PlaceGlyph(_shaped[nextGlyph], letter, pen);

            if (i >= end || letter.Kind is LetterKind.Hidden or LetterKind.Joined)
            {
                _boxes[i] = Box.Between(pen, pen);
                continue;
            }
            _boxes[i] = letter.Kind == LetterKind.Quad
                ? Box.Between(pen, pen + new Vector2(letter.Advance, letter.Size) * Scale)
                : CharacterBox(pen, letter.Advance, letter.Size);
            pen.X += letter.Advance * Scale;
            last = letter;
        }
        if (ellipsis > 0)
            foreach (ShapedGlyph glyph in EllipsisGlyphs) PlaceGlyph(glyph, last, pen);
        return pen;
    }

    private (int End, float Width) LongestStart(TextLine line, float room)
    {
        int end = line.Start;
        float width = 0;
        float pen = 0;
        for (int i = line.Start; i < line.End && pen + _letters[i].Advance <= room + TextLines.Slack; i++)
        {
            pen += _letters[i].Advance;
            if (_letters[i].Kind is LetterKind.Ink or LetterKind.Quad)
            {
                end = i + 1;
                width = pen;
            }
        }
        return (end, width);
    }

    private float ShapeEllipsis(float room)
    {
        Span<Letter> letter = [new Letter { Size = _settings.Size }];
        EllipsisGlyphs.Clear();
        Shaper.Shape("…", _settings, letter, EllipsisGlyphs);
        return letter[0].Advance <= room ? letter[0].Advance : 0;
    }

    private void PlaceGlyph(in ShapedGlyph glyph, in Letter letter, Vector2 pen) => _placed.Add(new PlacedGlyph(
        glyph.Font, glyph.Id, pen + glyph.Offset * Scale, glyph.Size * Scale, letter.Bold, letter.Colored ? letter.Color : null,
        pen.Y, _settings.Font!.CapHeight * _settings.Size * Scale));

    private Box CharacterBox(Vector2 pen, float advance, float size) =>
        Box.Between(pen + new Vector2(0, -BoxBelow * size) * Scale, pen + new Vector2(advance, BoxAbove * size) * Scale);
}
