using System.Globalization;

namespace Tidewarden.Client;

/// <summary>For whoever prepares a font by hand: writes the characters that a language needs beyond ASCII to "Assets/1.txt".</summary>
public sealed class LanguageChars : Component
{
    private const string GermanSet = "A0";

    private const string ThaiSet =
        "F700-F70F 2018-2019 201C-201D 2022 2026 2013-2014 F710-F717 E01-E5B F718-F71A F881-F882 F71D 25CC 2022 20AC 2264-2265";

    private const string VietnameseSet =
        "A1-AE B0-B4 B6 B8-FF 106-107 10C-10D 110-111 11E-11F 130-131 141-142 152-153 15E-161 178 17D-17E 192 2C6-2C9 2D8-2DD "
        + "2206 2126 3BC 3C0 2013-2014 2018-201A 201C-201E 2020-2022 2026 2030 2039-203A 2044 20A3 2122 2202 220F 2211-2212 221A 221E "
        + "222B 255F-256B 25CA-25CB 25CF 25D8-25D9 F001-F002 20AB AD A0 B7 102-103 128-129 168-169 1A0-1A1 1AF-1B0 1EA0-1EF9";

    public static string fromTO(int x, int y) => string.Concat(Enumerable.Range(x, y - x + 1).Select(onlyOne));

    public static string onlyOne(int x) => char.ConvertFromUtf32(x);

    public static void Thai() => Write(ThaiSet);

    public static void Vietnamese() => Write(VietnameseSet);

    protected override void Start() => Write(GermanSet);

    private static void Write(string ranges)
    {
        IEnumerable<string> parts =
            from range in ranges.Split(' ')
            let ends = Array.ConvertAll(range.Split('-'), code => int.Parse(code, NumberStyles.HexNumber, CultureInfo.InvariantCulture))
            select fromTO(ends[0], ends[^1]);
        FileEx.WriteAllText(Path.Combine("Assets", "1.txt"), string.Concat(parts));
    }
}
