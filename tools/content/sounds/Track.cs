using Raylib_cs;

namespace Tidewarden.Content;

/// <summary>A finished clip: one channel or two of equal length.</summary>
internal sealed class Track(params float[][] channels)
{
    public const int SampleRate = 44100;

    /// <summary>Leaves room for what packing and the device's resampling add to a peak.</summary>
    private const float HighestPeakDecibels = -2;

    public float[][] Channels => channels;

    public static int Frames(double seconds) => (int)Math.Round(seconds * SampleRate);

    /// <summary>Changes the level by that much, or as far as its peaks allow.</summary>
    public Track Amplify(float decibels)
    {
        float peak = channels.Max(channel => Math.Max(channel.Max(), -channel.Min()));
        float gain = Math.Min(Loudness.Gain(decibels), Loudness.Gain(HighestPeakDecibels) / peak);
        foreach (float[] channel in channels)
        {
            foreach (ref float sample in channel.AsSpan()) sample *= gain;
        }
        return this;
    }

    /// <summary>QOA keeps the exact number of samples, which a loop needs, and is cheap to stream.</summary>
    public unsafe byte[] ToQoa()
    {
        short[] samples = new short[channels.Length * channels[0].Length];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = (short)MathF.Round(channels[i % channels.Length][i / channels.Length] * short.MaxValue);

        // raylib writes this format only to a file.
        string path = Path.Combine(Path.GetTempPath(), $"{Guid.NewGuid():N}.qoa");
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        try
        {
            fixed (short* data = samples)
            {
                var wave = new Wave
                {
                    SampleCount = (uint)channels[0].Length, SampleRate = SampleRate, SampleSize = 16,
                    Channels = (uint)channels.Length, Data = data,
                };
                if (!Raylib.ExportWave(wave, path)) throw new IOException($"Cannot write {path}.");
            }
            return File.ReadAllBytes(path);
        }
        finally
        {
            File.Delete(path);
        }
    }
}
