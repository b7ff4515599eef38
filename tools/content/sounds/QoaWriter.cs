using System.Buffers.Binary;
using System.Runtime.CompilerServices;

namespace Tidewarden.Content;

/// <summary>Packs samples as QOA. Each block of that format can be unpacked by itself, so a long clip is packed in slices and joined.</summary>
internal static class QoaWriter
{
    private const int BlockFrames = 5120;
    private const int SliceFrames = 64 * BlockFrames;
    private const int HeaderBytes = 8;

    /// <summary>So many samples share a scale, and one 64-bit word with it.</summary>
    private const int WordFrames = 20;

    private const float HarmlessStrain = 9;

    public static byte[] Write(float[][] channels)
    {
        var file = new MemoryStream();
        Span<byte> header = [.. "qoaf"u8, 0, 0, 0, 0];
        BinaryPrimitives.WriteInt32BigEndian(header[4..], channels[0].Length);
        file.Write(header);
        foreach (byte[] blocks in SideBySide.Map(Slice.Of(channels[0].Length, SliceFrames), slice => BlocksOf(channels, slice)))
            file.Write(blocks);
        return file.ToArray();
    }

    private static byte[] BlocksOf(float[][] channels, Slice slice)
    {
        QoaPredictor[] predictors = [.. channels.Select(_ => QoaPredictor.Untaught)];

        // A predictor needs a moment to learn a sound, which would click. So it begins a block early, and that block is dropped.
        if (slice.Start > 0) PackBlock(channels, slice.Start - BlockFrames, BlockFrames, predictors);
        var blocks = new MemoryStream();
        for (int done = 0; done < slice.Length; done += BlockFrames)
            blocks.Write(PackBlock(channels, slice.Start + done, Math.Min(BlockFrames, slice.Length - done), predictors));
        return blocks.ToArray();
    }

    private static byte[] PackBlock(float[][] channels, int start, int frames, QoaPredictor[] predictors)
    {
        int sides = channels.Length;
        int words = (frames + WordFrames - 1) / WordFrames;
        int firstWord = HeaderBytes + sides * QoaPredictor.Bytes;
        var block = new byte[firstWord + words * sides * sizeof(ulong)];
        BinaryPrimitives.WriteInt32BigEndian(block, sides << 24 | Track.SampleRate);
        BinaryPrimitives.WriteInt32BigEndian(block.AsSpan(4), frames << 16 | block.Length);
        Span<int> samples = stackalloc int[WordFrames];
        for (int side = 0; side < sides; side++)
        {
            // Read back, because the unpacker knows only what fits into the block.
            Span<byte> state = block.AsSpan(HeaderBytes + side * QoaPredictor.Bytes);
            predictors[side].Write(state);
            predictors[side] = QoaPredictor.Read(state);
            for (int word = 0, scale = 0; word < words; word++)
            {
                int first = word * WordFrames, count = Math.Min(WordFrames, frames - first);
                for (int i = 0; i < count; i++)
                    samples[i] = (int)MathF.Round(channels[side][start + first + i] * short.MaxValue);
                ulong bits = PackWord(samples[..count], ref predictors[side], ref scale);
                BinaryPrimitives.WriteUInt64BigEndian(block.AsSpan(firstWord + (word * sides + side) * sizeof(ulong)), bits);
            }
        }

        return block;
    }

    /// <summary>Tries every scale, the last word's first: it is mostly the best again, and lets the others be given up early.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static ulong PackWord(ReadOnlySpan<int> samples, ref QoaPredictor predictor, ref int bestScale)
    {
        QoaPredictor before = predictor;
        int lastScale = bestScale;
        float leastError = float.MaxValue;
        ulong best = 0;
        for (int tried = 0; tried < QoaPredictor.Scales; tried++)
        {
            int scale = (lastScale + tried) % QoaPredictor.Scales;
            int small = Between(scale, 0);
            int medium = Between(scale, 2);
            int large = Between(scale, 4);
            QoaPredictor trial = before;
            float error = 0;
            ulong bits = (ulong)scale << 60;
            for (int i = 0; i < samples.Length && error < leastError; i++)
            {
                int prediction = trial.Prediction, miss = samples[i] - prediction, size = Math.Abs(miss);
                int code = 2 * ((size > small ? 1 : 0) + (size > medium ? 1 : 0) + (size > large ? 1 : 0)) + (miss < 0 ? 1 : 0);
                float rest = samples[i] - trial.Advance(prediction, QoaPredictor.Correction(scale, code));
                error += rest * rest;
                bits |= (ulong)code << (57 - 3 * i);
            }

            float ringing = 1024 * Math.Max(0, trial.Strain - HarmlessStrain);
            error += ringing * ringing;
            if (error < leastError)
            {
                leastError = error;
                best = bits;
                predictor = trial;
                bestScale = scale;
            }
        }

        return best;
    }

    private static int Between(int scale, int code) => (QoaPredictor.Correction(scale, code) + QoaPredictor.Correction(scale, code + 2)) / 2;
}
