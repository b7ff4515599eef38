using System.Globalization;
using System.Text;
using ICU4N.Text;

namespace Tidewarden.Content;

/// <summary>Thai is written without spaces. Finding its words takes a dictionary, so the places where a line may break are marked here.</summary>
internal static class ThaiBreaks
{
    public const char Mark = '\u200B';

    /// <summary>
    /// The game's words that the dictionary takes for two (wheel, energy, cannon, guest, pet, gift, next), and those whose first letter it gives to
    /// a แล้ว before them (box, fill in, become, back).
    /// </summary>
    private static readonly string[] Compounds =
        ["วงล้อ", "พลังงาน", "ปืนใหญ่", "ผู้เยี่ยมชม", "สัตว์เลี้ยง", "ของขวัญ", "ถัดไป", "กล่อง", "กรอก", "กลาย", "กลับ"];

    public static string Insert(string text)
    {
        if (!text.Any(IsThai)) return text;
        BreakIterator words = BreakIterator.GetWordInstance(CultureInfo.InvariantCulture);
        words.SetText(text);
        var marked = new StringBuilder();
        for (int start = words.First(), end = words.Next(); end != BreakIterator.Done; start = end, end = words.Next())
        {
            if (start > 0 && IsThai(text[start - 1]) && IsThai(text[start]) && !IsInCompound(text, start))
                marked.Append(Mark);
            marked.Append(text, start, end - start);
        }
        return marked.ToString();
    }

    private static bool IsInCompound(string text, int at) => Compounds.Any(word =>
        text.AsSpan(Math.Max(0, at - word.Length + 1)..Math.Min(text.Length, at + word.Length - 1)).Contains(word, StringComparison.Ordinal));

    private static bool IsThai(char letter) => letter is >= '\u0E00' and <= '\u0E7F';
}
