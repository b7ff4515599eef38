namespace Tidewarden.Content;

/// <summary>Notes are counted in semitones; 60 is the middle C, written C4.</summary>
internal static class Pitch
{
    public const int MiddleC = 60;

    public static float Hertz(float note) => 440 * MathF.Pow(2, (note - 69) / 12);

    /// <summary>C4, F#5, Bb2; null for anything else.</summary>
    public static int? Parse(string text) =>
        ParseName(text) is (int step, [>= '0' and <= '8' and char octave]) ? step + 12 * (octave - '0' + 1) : null;

    /// <summary>The semitones above C of the name that the text begins with, and what follows that name.</summary>
    public static (int Step, string Ending)? ParseName(string text)
    {
        int step = text.Length > 0 ? "C D EF G A B".IndexOf(text[0]) : -1;
        if (step < 0) return null;
        return text[1..] switch
        {
            ['#', .. string rest] => (step + 1, rest),
            ['b', .. string rest] => (step - 1, rest),
            string rest => (step, rest),
        };
    }
}
