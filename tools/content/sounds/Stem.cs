using System.Runtime.InteropServices;

namespace Tidewarden.Content;

/// <summary>One channel of sound that grows as notes are laid into it.</summary>
internal sealed class Stem(int capacity = 0)
{
    private float[] _samples = new float[capacity];
    private int _length;

    public Span<float> Samples => _samples.AsSpan(0, _length);

    public void Add(ReadOnlySpan<float> sound, double seconds, float gain)
    {
        int start = Track.Frames(Math.Max(0, seconds));
        GrowTo(start + sound.Length);
        Lay(sound, _samples.AsSpan(start), gain);
    }

    /// <summary>Adds a sound to the first samples of the target.</summary>
    public static void Lay(ReadOnlySpan<float> sound, Span<float> target, float gain)
    {
        ReadOnlySpan<Vector<float>> from = MemoryMarshal.Cast<float, Vector<float>>(sound);
        Span<Vector<float>> to = MemoryMarshal.Cast<float, Vector<float>>(target);
        for (int i = 0; i < from.Length; i++) to[i] += from[i] * gain;
        for (int i = from.Length * Vector<float>.Count; i < sound.Length; i++) target[i] += sound[i] * gain;
    }

    public void GrowTo(int frames)
    {
        _length = Math.Max(_length, frames);
        if (_length > _samples.Length) Array.Resize(ref _samples, Math.Max(_length, 2 * _samples.Length));
    }

    /// <summary>Lays what rings beyond the end over the start, where it is heard when the sound loops.</summary>
    public void WrapAt(int frames)
    {
        GrowTo(frames);
        for (int i = frames; i < _length; i++) _samples[i % frames] += _samples[i];
        Array.Clear(_samples, frames, _length - frames);
        _length = frames;
    }
}
