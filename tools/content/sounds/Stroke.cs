namespace Tidewarden.Content;

/// <summary>One note of a piece of music. Many share a sound, which is rendered when it is first needed.</summary>
/// <param name="Start">In frames from the start of the piece.</param>
internal sealed record Stroke(Lazy<float[]> Sound, int Start, float Gain)
{
    public int End => Start + Sound.Value.Length;

    public bool IsHeardIn(Slice slice) => Start < slice.End && End > slice.Start;

    /// <summary>Adds what is heard of it during the slice to that slice's samples.</summary>
    public void LayInto(Span<float> samples, Slice slice, float gain)
    {
        int from = Math.Max(Start, slice.Start), to = Math.Min(End, slice.End);
        if (from < to)
            Stem.Lay(Sound.Value.AsSpan(from - Start, to - from), samples[(from - slice.Start)..], Gain * gain);
    }
}

/// <summary>A stretch of a long sound, in frames, that one core works on.</summary>
internal readonly record struct Slice(int Start, int Length)
{
    public int End => Start + Length;

    /// <summary>The last one may be shorter.</summary>
    public static IEnumerable<Slice> Of(int frames, int length) =>
        Enumerable.Range(0, (frames + length - 1) / length).Select(index => new Slice(index * length, Math.Min(length, frames - index * length)));
}
