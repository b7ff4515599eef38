using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Tidewarden.UnitTests;

/// <summary>Copies of a valid message in which one field has a value that no client sends there.</summary>
internal static class HostileMessages
{
    private const int Many = 2000;

    /// <param name="uid">Somebody else's, or the sender's own where another's belongs.</param>
    /// <param name="longest">Of texts: as much as the way there lets through.</param>
    public static IEnumerable<IMessage> VariantsOf(IMessage valid, int uid, int longest)
    {
        foreach (FieldDescriptor field in valid.Descriptor.Fields.InDeclarationOrder())
        {
            object own = field.Accessor.GetValue(valid);
            yield return Changed(valid, copy => field.Accessor.Clear(copy));
            if (field.IsRepeated)
            {
                object[] items = [.. ((IList)own).Cast<object>()];
                foreach (object[] values in ListsOf(field, items, uid))
                    yield return Changed(valid, copy => Fill((IList)field.Accessor.GetValue(copy), values));
            }
            else if (field.FieldType == FieldType.Message)
            {
                var inner = (IMessage?)own ?? (IMessage)Activator.CreateInstance(field.MessageType.ClrType)!;
                foreach (IMessage variant in VariantsOf(inner, uid, longest))
                    yield return Changed(valid, copy => field.Accessor.SetValue(copy, variant));
            }
            else
            {
                foreach (object value in ValuesOf(field, uid, longest))
                    yield return Changed(valid, copy => field.Accessor.SetValue(copy, value));
            }
        }
    }

    private static IEnumerable<object[]> ListsOf(FieldDescriptor field, object[] own, int uid)
    {
        object[] some = field.FieldType == FieldType.Message
            ? [own.ElementAtOrDefault(0) ?? Activator.CreateInstance(field.MessageType.ClrType)!, .. own]
            : [.. ValuesOf(field, uid, longest: 10)];
        yield return [.. own, .. own];
        yield return some;
        yield return [.. Enumerable.Repeat(own.ElementAtOrDefault(0) ?? some[0], Many)];
        foreach (object one in some) yield return [.. Enumerable.Repeat(one, Math.Max(1, own.Length))];
    }

    private static IEnumerable<object> ValuesOf(FieldDescriptor field, int uid, int longest) => field.FieldType switch
    {
        FieldType.Int32 => [0, -1, int.MaxValue, int.MinValue, uid],
        FieldType.Int64 => [0L, -1L, long.MaxValue, long.MinValue, (long)uid],
        FieldType.UInt32 => [0u, uint.MaxValue, (uint)uid],
        FieldType.UInt64 => [0ul, ulong.MaxValue, (ulong)uid],
        FieldType.String => ["", "x", "\0", $"{uid}", "-1", new string('9', longest)],
        FieldType.Bytes => [ByteString.Empty, ByteString.CopyFrom(0xFF, 0), ByteString.CopyFrom(new byte[longest])],
        FieldType.Bool => [true, false],
        FieldType.Enum => new[] { -1, 9999, int.MinValue }.Select(number => Enum.ToObject(field.EnumType.ClrType, number)),
        _ => throw new NotSupportedException($"{field.FieldType}"),
    };

    private static void Fill(IList list, object[] values)
    {
        list.Clear();
        foreach (object value in values) list.Add(value);
    }

    private static IMessage Changed(IMessage valid, Action<IMessage> change)
    {
        IMessage copy = valid.Descriptor.Parser.ParseFrom(valid.ToByteArray());
        change(copy);
        return copy;
    }
}
