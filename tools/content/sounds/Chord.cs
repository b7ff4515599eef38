namespace Tidewarden.Content;

/// <param name="Root">Semitones above C.</param>
/// <param name="Steps">Semitones above the root: root, third, fifth and perhaps a fourth note.</param>
internal sealed record Chord(int Root, int[] Steps)
{
    private static readonly Dictionary<string, int[]> Kinds = new()
    {
        [""] = [0, 4, 7], ["m"] = [0, 3, 7], ["sus4"] = [0, 5, 7], ["dim"] = [0, 3, 6],
        ["6"] = [0, 4, 7, 9], ["m6"] = [0, 3, 7, 9], ["7"] = [0, 4, 7, 10], ["m7"] = [0, 3, 7, 10], ["maj7"] = [0, 4, 7, 11],
    };

    public static Chord? Parse(string text) =>
        Pitch.ParseName(text) is (int root, string kind) && Kinds.TryGetValue(kind, out int[]? steps) ? new Chord(root, steps) : null;

    /// <summary>Its notes within the octave that starts at the lowest, rising: chords that follow each other then move little.</summary>
    public int[] Voicing(int lowest) => [.. Steps.Select(step => AtOrAbove(Root + step, lowest)).Order()];

    /// <summary>Its root (1), third (3), fifth (5), fourth note (7; the octave if it has none) or octave (8).</summary>
    public int Tone(char degree, int lowest) => AtOrAbove(Root, lowest) + degree switch
    {
        '1' => 0,
        '3' => Steps[1],
        '5' => Steps[2],
        '7' when Steps.Length > 3 => Steps[3],
        _ => 12,
    };

    private static int AtOrAbove(int note, int lowest) => lowest + ((note - lowest) % 12 + 12) % 12;
}
