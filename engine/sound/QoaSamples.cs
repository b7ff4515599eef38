using System.Buffers.Binary;

namespace Tidewarden.Engine;

/// <summary>
/// Unpacks the QOA format while it plays. Each block starts with the state of a four-tap predictor for every channel; 64-bit slices
/// follow, each a scale and twenty three-bit corrections to the prediction.
/// </summary>
internal sealed class QoaSamples : IClipSamples
{
    private const int HeaderBytes = 8;
    private const int SliceBytes = 8;
    private const int SliceFrames = 20;

    private readonly byte[] _bytes;

    public QoaSamples(byte[] bytes)
    {
        if (bytes.Length < 2 * HeaderBytes) throw new InvalidDataException("The sound is cut short.");
        _bytes = bytes;
        Frames = BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(4));
        Channels = bytes[8];
        SampleRate = BinaryPrimitives.ReadInt32BigEndian(bytes.AsSpan(8)) & 0xFFFFFF;
        if (Frames <= 0 || SampleRate == 0 || Channels is not (1 or 2))
            throw new InvalidDataException("The sound's header is damaged.");

        int last = (Frames - 1) / IClipSamples.BlockFrames;
        long end = StartOf(last) + BytesOf(FramesOf(last));
        if (bytes.Length < end) throw new InvalidDataException("The sound is cut short.");
        PackedBytes = (int)end;
    }

    public int SampleRate { get; }
    public int Channels { get; }
    public int Frames { get; }

    /// <summary>How many of the given bytes are this sound's. The next take may follow them.</summary>
    public int PackedBytes { get; }

    public int ReadBlock(int block, Span<short> samples)
    {
        int frames = FramesOf(block);
        ReadOnlySpan<byte> data = _bytes.AsSpan((int)StartOf(block) + HeaderBytes);
        for (int channel = 0; channel < Channels; channel++) ReadChannel(data, channel, frames, samples);
        return frames;
    }

    private void ReadChannel(ReadOnlySpan<byte> data, int channel, int frames, Span<short> samples)
    {
        var predictor = QoaPredictor.Read(data[(channel * QoaPredictor.Bytes)..]);
        ReadOnlySpan<byte> slices = data[(Channels * QoaPredictor.Bytes)..];
        for (int first = 0; first < frames; first += SliceFrames)
        {
            ulong slice = BinaryPrimitives.ReadUInt64BigEndian(slices[((first / SliceFrames * Channels + channel) * SliceBytes)..]);
            for (int i = 0; i < Math.Min(SliceFrames, frames - first); i++)
            {
                int correction = QoaPredictor.Correction((int)(slice >> 60), (int)((slice >> (57 - 3 * i)) & 7));
                int sample = predictor.Advance(predictor.Prediction, correction);
                samples[(first + i) * Channels + channel] = (short)sample;
            }
        }
    }

    private int FramesOf(int block) => Math.Min(IClipSamples.BlockFrames, Frames - block * IClipSamples.BlockFrames);

    private int BytesOf(int frames) => HeaderBytes + Channels * (QoaPredictor.Bytes + (frames + SliceFrames - 1) / SliceFrames * SliceBytes);

    private long StartOf(int block) => HeaderBytes + (long)block * BytesOf(IClipSamples.BlockFrames);
}
