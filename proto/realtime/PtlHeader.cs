using static System.Buffers.Binary.BinaryPrimitives;

namespace Tidewarden.Wire;

/// <summary>The 24 bytes before every realtime message, big-endian, with the length first and the checksum last.</summary>
public readonly record struct PtlHeader(ushort Magic, ushort Version, uint Uid, uint CmdId, uint Seq, uint BodyLength, uint Cksum)
{
    public const int HEADER_LENGTH = 24;
    public const ushort SentMagic = 0xB19B;
    public const ushort SentVersion = 1;

    /// <summary>The header of a body as it travels, so after encryption.</summary>
    public static PtlHeader For(ReadOnlySpan<byte> body, uint uid, uint cmdId, uint seq) =>
        new(SentMagic, SentVersion, uid, cmdId, seq, (uint)body.Length, CalcCksum(body));

    public static void Encode(Span<byte> target, PtlHeader header)
    {
        WriteUInt32BigEndian(target, header.BodyLength);
        WriteUInt16BigEndian(target[4..], header.Magic);
        WriteUInt16BigEndian(target[6..], header.Version);
        WriteUInt32BigEndian(target[8..], header.Uid);
        WriteUInt32BigEndian(target[12..], header.CmdId);
        WriteUInt32BigEndian(target[16..], header.Seq);
        WriteUInt32BigEndian(target[20..], header.Cksum);
    }

    /// <summary>Takes any values: magic and version are not checked.</summary>
    /// <exception cref="WireException">Fewer than 24 bytes.</exception>
    public static PtlHeader Decode(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length < HEADER_LENGTH)
            throw new WireException($"The package's header has {bytes.Length} of {HEADER_LENGTH} bytes.");
        return new PtlHeader(
            Magic: ReadUInt16BigEndian(bytes[4..]),
            Version: ReadUInt16BigEndian(bytes[6..]),
            Uid: ReadUInt32BigEndian(bytes[8..]),
            CmdId: ReadUInt32BigEndian(bytes[12..]),
            Seq: ReadUInt32BigEndian(bytes[16..]),
            BodyLength: ReadUInt32BigEndian(bytes),
            Cksum: ReadUInt32BigEndian(bytes[20..]));
    }

    /// <summary>The complement of the body's sum as little-endian words, although the header is big-endian.</summary>
    public static uint CalcCksum(ReadOnlySpan<byte> bytes)
    {
        uint sum = 0;
        for (int i = 0; i < bytes.Length; i++) sum += (uint)bytes[i] << (i % 4 * 8);
        return ~sum;
    }

    /// <summary>Stricter than the channels are: it also refuses a body whose checksum happens to be 0.</summary>
    public static bool VerifyCksum(PtlHeader header, ReadOnlySpan<byte> bytes) => header.Cksum != 0 && header.Cksum == CalcCksum(bytes);
}
