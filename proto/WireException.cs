namespace Tidewarden.Wire;

/// <summary>Bytes that break their format, or a value too long for it. The message never quotes the bytes.</summary>
public sealed class WireException(string message, Exception? inner = null) : Exception(message, inner)
{
    internal static void ThrowIfLonger(long length, int limit, string what)
    {
        if (length > limit) throw new WireException($"{what} has {length} bytes; at most {limit} fit.");
    }
}
