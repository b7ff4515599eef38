using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>A clip that was unpacked whole when it was loaded.</summary>
internal sealed class PlainSamples(short[] all, int sampleRate, int channels) : IClipSamples
{
    public int SampleRate => sampleRate;
    public int Channels => channels;
    public int Frames => all.Length / channels;

    /// <summary>Needs no sound device.</summary>
    public static unsafe PlainSamples Decode(string ending, byte[] bytes)
    {
        if (!Raylib.IsWindowReady()) Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Wave wave = Raylib.LoadWaveFromMemory(ending, bytes);
        try
        {
            if (!Raylib.IsWaveValid(wave)) throw new InvalidDataException("The bytes are no QOA, Ogg Vorbis, MP3 or WAV sound.");
            int channels = Math.Min(2, (int)wave.Channels);
            Raylib.WaveFormat(ref wave, (int)wave.SampleRate, 16, channels);
            return new PlainSamples(new Span<short>(wave.Data, (int)wave.SampleCount * channels).ToArray(), (int)wave.SampleRate, channels);
        }
        finally
        {
            Raylib.UnloadWave(wave);
        }
    }

    public int ReadBlock(int block, Span<short> samples)
    {
        int first = block * IClipSamples.BlockFrames;
        int frames = Math.Min(IClipSamples.BlockFrames, Frames - first);
        all.AsSpan(first * channels, frames * channels).CopyTo(samples);
        return frames;
    }
}
