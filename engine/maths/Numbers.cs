using System.Globalization;

namespace Tidewarden.Engine;

/// <summary>Reads numbers as content files write them: with a point, apart by spaces. All throw <see cref="FormatException"/>.</summary>
public static class Numbers
{
    public static float One(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number)
            ? number
            : throw new FormatException($"\"{text}\" is no number");

    public static float[] Parse(string text) => Array.ConvertAll(text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries), One);

    public static float[] Parse(string text, int count) =>
        Parse(text) is var numbers && numbers.Length == count ? numbers : throw new FormatException($"\"{text}\" is not {count} numbers");

    /// <summary>One number stands for both.</summary>
    public static Vector2 Vector2(string text) => Parse(text) switch
    {
        [var both] => new Vector2(both),
        [var x, var y] => new Vector2(x, y),
        _ => throw new FormatException($"\"{text}\" is not 1 or 2 numbers"),
    };

    /// <summary>One number stands for all three; with two, z is <paramref name="z"/>.</summary>
    public static Vector3 Vector3(string text, float z = 0) => Parse(text) switch
    {
        [var all] => new Vector3(all),
        [var x, var y] => new Vector3(x, y, z),
        [var x, var y, var depth] => new Vector3(x, y, depth),
        _ => throw new FormatException($"\"{text}\" is not 1 to 3 numbers"),
    };
}
