using Google.Protobuf;
using pb;

namespace Tidewarden.Wire;

/// <summary>One package of the realtime channels. The body is as it travels: <see cref="Open"/> checks and decrypts it.</summary>
public readonly record struct RealtimePacket(PtlHeader Header, byte[] Body)
{
    /// <summary>The most that a receiver holds, the header included.</summary>
    public const int MaxBytes = 65535;

    public CmdId Command => (CmdId)Header.CmdId;

    /// <summary>Its bytes on the wire.</summary>
    public int Length => PtlHeader.HEADER_LENGTH + Body.Length;

    /// <summary>Without a key a body travels plain, and so does an empty one.</summary>
    /// <exception cref="WireException">The key is too short.</exception>
    public static byte[] Encrypt(byte[] body, string? key) =>
        TravelsPlain(body, key) ? body : AESUtils.EnCrypt(body, AESUtils.GetAES128CryptKey(key!));

    /// <exception cref="WireException">The key does not decrypt it.</exception>
    public static byte[] Decrypt(byte[] body, string? key) =>
        TravelsPlain(body, key) ? body : AESUtils.DeCrypt(body, AESUtils.GetAES128CryptKey(key!));

    /// <exception cref="WireException">The key is too short, or no receiver could hold the package.</exception>
    public static RealtimePacket Create(IMessage message, uint uid, CmdId command, uint seq, string? key)
    {
        byte[] body = Encrypt(message.ToByteArray(), key);
        WireException.ThrowIfLonger(PtlHeader.HEADER_LENGTH + body.Length, MaxBytes, "The package");
        return new RealtimePacket(PtlHeader.For(body, uid, (uint)command, seq), body);
    }

    /// <summary>
    /// Takes the first package of a stream; false while it is not all there. The next one begins after <see cref="Length"/>
    /// bytes, also when this one then fails to open.
    /// </summary>
    /// <exception cref="WireException">The header announces more than fits; the stream cannot go on.</exception>
    public static bool TryRead(ReadOnlySpan<byte> stream, out RealtimePacket packet)
    {
        packet = default;
        if (stream.Length < PtlHeader.HEADER_LENGTH) return false;
        PtlHeader header = PtlHeader.Decode(stream);
        long length = PtlHeader.HEADER_LENGTH + (long)header.BodyLength;
        WireException.ThrowIfLonger(length, MaxBytes, "The package");
        if (stream.Length < length) return false;
        packet = new RealtimePacket(header, stream[PtlHeader.HEADER_LENGTH..(int)length].ToArray());
        return true;
    }

    /// <summary>The whole packages of a datagram. Nothing carries over to the next, so what is left is dropped.</summary>
    public static List<RealtimePacket> InDatagram(ReadOnlySpan<byte> datagram)
    {
        List<RealtimePacket> packets = [];
        while (datagram.Length >= PtlHeader.HEADER_LENGTH
            && PtlHeader.Decode(datagram).BodyLength <= datagram.Length - PtlHeader.HEADER_LENGTH
            && TryRead(datagram, out RealtimePacket packet))
        {
            packets.Add(packet);
            datagram = datagram[packet.Length..];
        }

        return packets;
    }

    public byte[] Encode()
    {
        byte[] bytes = new byte[Length];
        PtlHeader.Encode(bytes, Header);
        Body.CopyTo(bytes, PtlHeader.HEADER_LENGTH);
        return bytes;
    }

    /// <summary>The plain body.</summary>
    /// <exception cref="WireException">A wrong checksum, or a body that this key does not decrypt.</exception>
    public byte[] Open(string? key)
    {
        if (PtlHeader.CalcCksum(Body) != Header.Cksum) throw new WireException("check sum verify failed");
        return Decrypt(Body, key);
    }

    private static bool TravelsPlain(byte[] body, string? key) => body.Length == 0 || string.IsNullOrEmpty(key);
}
