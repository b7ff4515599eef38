namespace Tidewarden.Wire;

/// <summary>Puts the packages of one TCP connection together again, wherever its reads have cut them.</summary>
public sealed class PacketStream
{
    private byte[] _buffer = new byte[1024];
    private int _start;
    private int _end;

    /// <summary>
    /// Takes what a read has given. <see cref="RealtimePacket.MaxBytes"/> limits a package, not this: the rest of one read and the whole of the
    /// next may be more.
    /// </summary>
    public void Append(ReadOnlySpan<byte> bytes)
    {
        int rest = _end - _start;
        byte[] target = rest + bytes.Length <= _buffer.Length ? _buffer : new byte[Math.Max(rest + bytes.Length, 2 * _buffer.Length)];
        _buffer.AsSpan(_start, rest).CopyTo(target);
        bytes.CopyTo(target.AsSpan(rest));
        _buffer = target;
        _start = 0;
        _end = rest + bytes.Length;
    }

    /// <inheritdoc cref="RealtimePacket.TryRead"/>
    public bool TryTake(out RealtimePacket packet)
    {
        if (!RealtimePacket.TryRead(_buffer.AsSpan(_start.._end), out packet)) return false;
        _start += packet.Length;
        return true;
    }

    public void Clear() => _start = _end = 0;
}
