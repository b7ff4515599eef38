namespace Tidewarden.Engine;

/// <summary>The letters from Start up to End, the width without trailing spaces, and the room above and below the baseline.</summary>
internal record struct TextLine(int Start, int End, float Width, float Above, float Below);

/// <summary>Breaks shaped letters into lines. Measures are points before any shrinking.</summary>
internal sealed class TextLines
{
    /// <summary>A box made as wide as its text must hold it, whatever rounding did on the way.</summary>
    public const float Slack = 0.05f;

    /// <summary>A paragraph's last line is filled up to this share of the room, so that no short word stands there alone.</summary>
    private const float LeastLastLine = 0.2f;

    private readonly List<TextLine> _lines = [];

    public int Count => _lines.Count;

    public float Width { get; private set; }

    public float Height { get; private set; }

    /// <summary>A word was wider than the line and had to be cut in two.</summary>
    public bool SplitsWord { get; private set; }

    public TextLine this[int index] => _lines[index];

    public void Break(ReadOnlySpan<Letter> letters, in TextSettings settings, float width)
    {
        _lines.Clear();
        SplitsWord = false;
        int start = 0, lastBreak = 0;
        float pen = 0;
        for (int i = 0; i < letters.Length; i++)
        {
            ref readonly Letter letter = ref letters[i];
            if (letter.Kind == LetterKind.NewLine)
            {
                Add(letters, start, i + 1, settings);
                start = i + 1;
                pen = 0;
                continue;
            }

            if (letter.BreakBefore) lastBreak = i;
            if (letter.Kind is LetterKind.Ink or LetterKind.Quad && pen > 0 && pen + letter.Advance > width + Slack)
            {
                SplitsWord |= lastBreak <= start;
                int end = lastBreak > start ? lastBreak : CutAt(letters, start, i);
                Add(letters, start, end, settings);
                start = end;
                pen = 0;
                i = end - 1;
                continue;
            }
            pen += letter.Advance;
        }
        Add(letters, start, letters.Length, settings);
        if (settings.Fit) FillLastLines(letters, settings, width);

        Width = Height = 0;
        foreach (TextLine line in _lines)
        {
            Width = Math.Max(Width, line.Width);
            Height += line.Above + line.Below;
        }
    }

    /// <summary>Where a word that is wider than the line is cut: before this letter, or before an earlier one if it may not begin a line.</summary>
    private static int CutAt(ReadOnlySpan<Letter> letters, int start, int at)
    {
        int cut = at;
        while (cut > start && (letters[cut].StaysBehind || letters[cut].Kind is LetterKind.Joined or LetterKind.Hidden)) cut--;
        return cut > start ? cut : at;
    }

    // Words come down from the line above, as long as that stays the longer one. What is being typed never fits itself, and stays put.
    private void FillLastLines(ReadOnlySpan<Letter> letters, in TextSettings settings, float room)
    {
        for (int i = 1; i < _lines.Count; i++)
        {
            TextLine above = _lines[i - 1], last = _lines[i];
            bool isLast = i == _lines.Count - 1 || letters[last.End - 1].Kind == LetterKind.NewLine;
            if (!isLast || letters[above.End - 1].Kind == LetterKind.NewLine || !letters[last.Start].BreakBefore) continue;
            for (int at = last.Start - 1; at > above.Start && last.Width < room * LeastLastLine; at--)
            {
                if (!letters[at].BreakBefore) continue;
                (above, last) = (Measure(letters, above.Start, at, settings), Measure(letters, at, last.End, settings));
                if (last.Width > above.Width) break;
                (_lines[i - 1], _lines[i]) = (above, last);
            }
        }
    }

    private void Add(ReadOnlySpan<Letter> letters, int start, int end, in TextSettings settings) =>
        _lines.Add(Measure(letters, start, end, settings));

    private static TextLine Measure(ReadOnlySpan<Letter> letters, int start, int end, in TextSettings settings)
    {
        float pen = 0, width = 0, above = 0, below = 0, tallestQuad = 0;
        for (int i = start; i < end; i++)
        {
            ref readonly Letter letter = ref letters[i];
            pen += letter.Advance;
            if (letter.Kind is LetterKind.Ink or LetterKind.Quad) width = pen;
            if (letter.Kind == LetterKind.Quad) tallestQuad = Math.Max(tallestQuad, letter.Size);
            else if (letter.Kind != LetterKind.Hidden)
                MakeRoom(letter.Size, letter.LineHeight, settings, ref above, ref below);
        }
        if (above == 0) MakeRoom(settings.Size, 0, settings, ref above, ref below);
        return new TextLine(start, end, width, Math.Max(above, tallestQuad), below);
    }

    // The capitals stand in the middle of their line, so text looks centred whatever room its font keeps for accents.
    private static void MakeRoom(float size, float leastLineHeight, in TextSettings settings, ref float above, ref float below)
    {
        float height = Math.Max(settings.LineHeight, leastLineHeight), capitals = settings.Font!.CapHeight;
        above = Math.Max(above, size * (height + capitals) / 2);
        below = Math.Max(below, size * (height - capitals) / 2);
    }
}
