using System.Globalization;
using System.Text;
using ICU4N.Text;

namespace Tidewarden.Content;

/// <summary>Thai is written without spaces. Finding its words takes a dictionary, so the places where a line may break are marked here.</summary>
internal static class ThaiBreaks
{
    public const char Mark = '\u200B';

    /// <summary>
    /// The game's words that the dictionary takes apart (wheel, energy, cannon, guest, pet, gift, next, order, challenge, puzzle, jackpot ...),
    /// and those whose first letters it gives to the word before them (box, fill in, become, back, union, member, build, one, all gone ...).
    /// </summary>
    private static readonly string[] Compounds =
    [
        "วงล้อ", "พลังงาน", "ปืนใหญ่", "ผู้เยี่ยมชม", "สัตว์เลี้ยง", "ของขวัญ", "ถัดไป", "ออเดอร์", "ชาเลนจ์", "จิ๊กซอว์", "แจ็กพอต", "โทรโข่ง",
        "ดาเมจ", "คอลเลกชัน", "เพอร์เฟกต์", "แชต", "ซีเรียล", "แอป", "มือถือ", "โซเชียล", "เหรอ", "ราคา", "กิจกรรม",
        "กล่อง", "กรอก", "กลาย", "กลับ", "สมาคม", "สมาชิก", "สร้าง", "หนึ่ง", "หมด", "อยู่", "บอก", "กระเป๋า", "หลังคา", "น่ะ",
    ];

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
