using System.Collections.Concurrent;
using System.Reflection;
using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Tidewarden.Wire;

/// <summary>Reading messages, and the names that the schema gives to enumeration values.</summary>
public static class Messages
{
    private static readonly ConcurrentDictionary<Enum, string> Names = new();

    /// <exception cref="WireException">The bytes are no such message.</exception>
    public static T Parse<T>(ReadOnlySpan<byte> bytes) where T : IMessage, new() => (T)Fill(new T(), bytes);

    /// <summary>Reads a message of a type that a catalogue gave.</summary>
    /// <exception cref="WireException">The bytes are no such message.</exception>
    public static IMessage Parse(Type type, ReadOnlySpan<byte> bytes) => Fill((IMessage)Activator.CreateInstance(type)!, bytes);

    /// <summary>"E_LESS_MONEY" for <c>ZALT_ERR.ELessMoney</c>; the number in decimal for a value without a name.</summary>
    public static string NameOf(Enum value) => Names.GetOrAdd(value, static v =>
        v.GetType().GetField(v.ToString())?.GetCustomAttribute<OriginalNameAttribute>()?.Name ?? v.ToString());

    private static IMessage Fill(IMessage message, ReadOnlySpan<byte> bytes)
    {
        try
        {
            message.MergeFrom(bytes);
            return message;
        }
        catch (InvalidProtocolBufferException e)
        {
            throw new WireException($"The {bytes.Length} bytes are no {message.GetType().Name}: {e.Message}", e);
        }
    }
}
