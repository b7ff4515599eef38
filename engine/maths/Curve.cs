namespace Tidewarden.Engine;

public readonly record struct CurveKey(float Time, float Value, float SlopeIn = 0, float SlopeOut = 0);

/// <summary>A value over time, cubic between its keys and level before the first and after the last.</summary>
[Asset(".curve")]
public sealed class Curve(params CurveKey[] keys)
{
    private const string StraightWord = "linear";

    public static readonly Curve Linear = Parse("linear 0 0, 1 1");

    public IReadOnlyList<CurveKey> Keys => keys;

    /// <summary>The time of the last key.</summary>
    public float Length => keys.Length == 0 ? 0 : keys[^1].Time;

    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        for (int i = 1; i < keys.Length; i++)
        {
            CurveKey from = keys[i - 1], to = keys[i];
            if (time >= to.Time) continue;
            float span = to.Time - from.Time, t = (time - from.Time) / span, rest = 1 - t;
            return rest * rest * ((1 + 2 * t) * from.Value + t * span * from.SlopeOut)
                + t * t * ((3 - 2 * t) * to.Value - rest * span * to.SlopeIn);
        }

        return keys[^1].Value;
    }

    public static Curve Read(AssetFile file) => Parse(file.Text);

    /// <summary>
    /// Reads keys apart by commas or lines, each "time value", "time value slope" or "time value slope-in slope-out". Without slopes
    /// the curve is smooth, level at its ends and never overshoots a key; after the word "linear" it runs straight from key to key.
    /// </summary>
    public static Curve Parse(string text)
    {
        text = string.Join(',', text.Split('\n').Select(line => line.Split('#')[0])).Trim(',', ' ', '\r');
        bool straight = text.StartsWith(StraightWord, StringComparison.Ordinal);
        float[][] rows = [.. text[(straight ? StraightWord.Length : 0)..].Split(',').Select(key => Numbers.Parse(key)).Where(row => row.Length > 0)];
        if (rows.Length == 0 || rows.Any(row => row.Length is < 2 or > 4))
            throw new FormatException("a curve's key is 2 to 4 numbers");
        if (rows.Zip(rows.Skip(1)).Any(pair => pair.First[0] >= pair.Second[0]))
            throw new FormatException("a curve's times must rise");

        float SlopeAfter(int i) => i < 0 || i + 1 >= rows.Length ? 0 : (rows[i + 1][1] - rows[i][1]) / (rows[i + 1][0] - rows[i][0]);

        return new Curve([.. rows.Select((row, i) =>
        {
            if (row.Length > 2) return new CurveKey(row[0], row[1], row[2], row[^1]);
            float before = SlopeAfter(i - 1), after = SlopeAfter(i);
            if (straight) return new CurveKey(row[0], row[1], before, after);
            float smooth = before * after <= 0 ? 0 : 2 * before * after / (before + after);
            return new CurveKey(row[0], row[1], smooth, smooth);
        })]);
    }

    /// <summary>Whether a template's text is the curve itself and not the name of one.</summary>
    internal static bool IsWrittenOut(string text) => text.Contains(' ');
}
