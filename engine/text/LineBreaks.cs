namespace Tidewarden.Engine;

/// <summary>
/// Where a line may end: after spaces and hyphens, around quads, and between Chinese or Japanese characters.
/// Thai is written without spaces; its texts carry zero-width spaces between their words. What players write has none, and is cut where the
/// line is full, but no vowel is parted from its consonant.
/// </summary>
internal static class LineBreaks
{
    private const string Closing = ")]}%!,.:;?…’”、。〉》」』】〕〗！％），．：；？］｝～·ー々";
    private const string Opening = "([{‘“〈《「『【〔〖（［｛$￥";

    /// <summary>Thai vowels and signs that belong to the letter before them. The other way round, a vowel from เ to ไ belongs to the next letter.</summary>
    private const string ThaiFollowers = "ะาำๆฯ";

    public static void Mark(ReadOnlySpan<char> text, Span<Letter> letters)
    {
        int previous = -1;
        bool afterWord = false;
        for (int i = 0; i < text.Length; i++)
        {
            LetterKind kind = letters[i].Kind;
            if (kind is LetterKind.Hidden or LetterKind.Joined) continue;
            if (previous >= 0 && kind is LetterKind.Ink or LetterKind.Quad)
            {
                char before = text[previous], after = text[i];
                LetterKind kindBefore = letters[previous].Kind;
                letters[i].StaysBehind = before is >= 'เ' and <= 'ไ' || ThaiFollowers.Contains(after);
                bool loose = kind == LetterKind.Quad || kindBefore == LetterKind.Quad || IsIdeographic(before) || IsIdeographic(after);
                letters[i].BreakBefore = kindBefore == LetterKind.Space
                    || (before is '-' or '–' or '—' && afterWord && char.IsLetter(after))
                    || (loose && !Closing.Contains(after) && !Opening.Contains(before));
            }
            afterWord = previous >= 0 && char.IsLetterOrDigit(text[previous]);
            previous = i;
        }
    }

    private static bool IsIdeographic(char c) =>
        c is (>= '\u2E80' and <= '\u9FFF') or (>= '\uF900' and <= '\uFAFF') or (>= '\uFF00' and <= '\uFFEF');
}
