using System.Buffers.Binary;

namespace Tidewarden.Engine;

/// <summary>
/// Unpacks the QOA format while it plays. Each block starts with the state of a four-tap predictor for every channel; 64-bit slices
/// follow, each a scale and twenty three-bit corrections to the prediction.
/// </summary>
internal sealed class QoaSamples : IClipSamples
{
    private const int HeaderBytes = 8;
    private const int PredictorBytes = 16;
    private const int SliceBytes = 8;
    private const int SliceFrames = 20;

    private static readonly int[] Corrections = MakeCorrections();

    private readonly byte[] _bytes;

    public QoaSamples(byte[] bytes)
    {
        if (bytes.Length < 2 * HeaderBytes) throw new InvalidDataException("The sound is cut short.");
        _bytes = bytes;
        Frames = BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(4));
        Channels = bytes[8];
        SampleRate = BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(8)) & 0xFFFFFF;
        if (Frames <= 0 || SampleRate == 0 || Channels is not (1 or 2)) throw new InvalidDataException("The sound's header is damaged.");

        int last = (Frames - 1) / IClipSamples.BlockFrames;
        if (bytes.Length < StartOf(last) + BytesOf(FramesOf(last))) throw new InvalidDataException("The sound is cut short.");
    }

    public int SampleRate { get; }
    public int Channels { get; }
    public int Frames { get; }

    public int ReadBlock(int block, Span<short> samples)
    {
        int frames = FramesOf(block);
        ReadOnlySpan<byte> data = _bytes.AsSpan((int)StartOf(block) + HeaderBytes);
        for (int channel = 0; channel < Channels; channel++) ReadChannel(data, channel, frames, samples);
        return frames;
    }

    private void ReadChannel(ReadOnlySpan<byte> data, int channel, int frames, Span<short> samples)
    {
        Span<int> history = stackalloc int[4];
        Span<int> weights = stackalloc int[4];
        for (int tap = 0; tap < 4; tap++)
        {
            history[tap] = BinaryPrimitives.ReadInt16BigEndian(data[(channel * PredictorBytes + 2 * tap)..]);
            weights[tap] = BinaryPrimitives.ReadInt16BigEndian(data[(channel * PredictorBytes + 8 + 2 * tap)..]);
        }

        ReadOnlySpan<byte> slices = data[(Channels * PredictorBytes)..];
        for (int first = 0; first < frames; first += SliceFrames)
        {
            ulong slice = BinaryPrimitives.ReadUInt64BigEndian(slices[((first / SliceFrames * Channels + channel) * SliceBytes)..]);
            int row = (int)(slice >> 60) * 8;
            for (int i = 0; i < Math.Min(SliceFrames, frames - first); i++)
            {
                int correction = Corrections[row + (int)((slice >> (57 - 3 * i)) & 7)];
                int prediction = 0;
                for (int tap = 0; tap < 4; tap++)
                {
                    prediction += history[tap] * weights[tap];
                    weights[tap] += history[tap] < 0 ? -(correction >> 4) : correction >> 4;
                }
                int sample = Math.Clamp((prediction >> 13) + correction, short.MinValue, short.MaxValue);
                (history[0], history[1], history[2], history[3]) = (history[1], history[2], history[3], sample);
                samples[(first + i) * Channels + channel] = (short)sample;
            }
        }
    }

    private int FramesOf(int block) => Math.Min(IClipSamples.BlockFrames, Frames - block * IClipSamples.BlockFrames);

    private int BytesOf(int frames) => HeaderBytes + Channels * (PredictorBytes + (frames + SliceFrames - 1) / SliceFrames * SliceBytes);

    private long StartOf(int block) => HeaderBytes + (long)block * BytesOf(IClipSamples.BlockFrames);

    private static int[] MakeCorrections()
    {
        double[] steps = [0.75, -0.75, 2.5, -2.5, 4.5, -4.5, 7, -7];
        return [.. from scale in Enumerable.Range(1, 16)
                   from step in steps
                   select (int)Math.Round(Math.Round(Math.Pow(scale, 2.75)) * step, MidpointRounding.AwayFromZero)];
    }
}
