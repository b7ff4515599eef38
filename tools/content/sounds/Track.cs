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
    public byte[] ToQoa() => QoaWriter.Write(channels);
}
