using Google.Protobuf;
using pb;
using static System.Buffers.Binary.BinaryPrimitives;

namespace Tidewarden.Wire;

/// <summary>One binary message of the chat socket: the length of all that follows, the head's length, the head, the body.</summary>
public readonly record struct ChatFrame(PacketHead Head, byte[] Body)
{
    public const int MaxBytes = 1 << 20;

    private const int HeadOffset = 8;

    public SERVER_CMD Command => (SERVER_CMD)Head.Cmd;

    /// <exception cref="WireException">The frame is too long.</exception>
    public static byte[] Encode(string uid, SERVER_CMD command, ReadOnlySpan<byte> body)
    {
        var head = new PacketHead { UID = uid, Cmd = (int)command };
        int headLength = head.CalculateSize();
        WireException.ThrowIfLonger((long)HeadOffset + headLength + body.Length, MaxBytes, "The chat frame");

        byte[] frame = new byte[HeadOffset + headLength + body.Length];
        WriteInt32BigEndian(frame, frame.Length - 4);
        WriteInt32BigEndian(frame.AsSpan(4), headLength);
        head.WriteTo(frame.AsSpan(HeadOffset, headLength));
        body.CopyTo(frame.AsSpan(HeadOffset + headLength));
        return frame;
    }

    /// <summary>The total length is not read: the websocket says where the body ends.</summary>
    /// <exception cref="WireException">Too long, cut before the end of its head, or with a broken head.</exception>
    public static ChatFrame Decode(ReadOnlySpan<byte> frame)
    {
        WireException.ThrowIfLonger(frame.Length, MaxBytes, "The chat frame");
        if (frame.Length < HeadOffset)
            throw new WireException($"The chat frame has {frame.Length} bytes, too few for its two lengths.");
        uint headLength = ReadUInt32BigEndian(frame[4..]);
        ReadOnlySpan<byte> rest = frame[HeadOffset..];
        WireException.ThrowIfLonger(headLength, rest.Length, "The chat frame's head");
        return new ChatFrame(Messages.Parse<PacketHead>(rest[..(int)headLength]), rest[(int)headLength..].ToArray());
    }
}
