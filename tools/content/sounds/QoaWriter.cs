using System.Buffers.Binary;
using Raylib_cs;

namespace Tidewarden.Content;

/// <summary>Packs samples as QOA. Each block of that format can be unpacked by itself, so a long clip is packed in slices and joined.</summary>
internal static class QoaWriter
{
    private const int BlockFrames = 5120;
    private const int SliceFrames = 64 * BlockFrames;
    private const int HeaderBytes = 8;

    public static byte[] Write(float[][] channels)
    {
        var file = new MemoryStream();
        Span<byte> header = [.. "qoaf"u8, 0, 0, 0, 0];
        BinaryPrimitives.WriteInt32BigEndian(header[4..], channels[0].Length);
        file.Write(header);
        foreach (byte[] blocks in SideBySide.Map(Slice.Of(channels[0].Length, SliceFrames), slice => BlocksOf(channels, slice))) file.Write(blocks);
        return file.ToArray();
    }

    private static byte[] BlocksOf(float[][] channels, Slice slice)
    {
        if (slice.Start == 0) return Pack(channels, slice)[HeaderBytes..];

        // The packer needs a moment to learn a sound, which would click. So it begins a block early, and that block is dropped.
        byte[] file = Pack(channels, new Slice(slice.Start - BlockFrames, slice.Length + BlockFrames));
        int firstBlockBytes = BinaryPrimitives.ReadUInt16BigEndian(file.AsSpan(HeaderBytes + 6));
        return file[(HeaderBytes + firstBlockBytes)..];
    }

    private static unsafe byte[] Pack(float[][] channels, Slice slice)
    {
        short[] samples = new short[channels.Length * slice.Length];
        for (int side = 0; side < channels.Length; side++)
            for (int i = 0; i < slice.Length; i++)
                samples[i * channels.Length + side] = (short)MathF.Round(channels[side][slice.Start + i] * short.MaxValue);

        // raylib writes this format only to a file.
        string path = Path.Combine(Path.GetTempPath(), $"{Guid.NewGuid():N}.qoa");
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        try
        {
            fixed (short* data = samples)
            {
                var wave = new Wave
                {
                    SampleCount = (uint)slice.Length, SampleRate = Track.SampleRate, SampleSize = 16, Channels = (uint)channels.Length, Data = data,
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
