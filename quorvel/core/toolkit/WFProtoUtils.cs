using System.Text;
using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Quorvel;

public static class WFProtoUtils
{
    public static byte[] EncodeMessage(IMessage message) => message.ToByteArray();

    /// <summary>Bytes of a text that are no UTF-8 become U+FFFD: one badly spelt remark must not cost the whole reply.</summary>
    /// <exception cref="InvalidProtocolBufferException">The bytes are no such message.</exception>
    public static T DecodeMessage<T>(MessageParser<T> parser, byte[] bytes) where T : IMessage<T>, new()
    {
        try
        {
            return parser.ParseFrom(bytes);
        }
        catch (InvalidProtocolBufferException)
        {
            return parser.ParseFrom(WithSoundTexts(new T().Descriptor, bytes));
        }
    }

    private static byte[] WithSoundTexts(MessageDescriptor type, byte[] bytes)
    {
        using var input = new CodedInputStream(bytes);
        using var sound = new MemoryStream();
        using var output = new CodedOutputStream(sound, leaveOpen: true);
        for (int start = 0; input.ReadTag() is not 0 and uint tag; start = (int)input.Position)
        {
            bool hasLength = WireFormat.GetTagWireType(tag) == WireFormat.WireType.LengthDelimited;
            FieldDescriptor? field = hasLength ? type.FindFieldByNumber(WireFormat.GetTagFieldNumber(tag)) : null;
            if (field?.FieldType is not (FieldType.String or FieldType.Message))
            {
                input.SkipLastField();
                sound.Write(bytes, start, (int)input.Position - start);
                continue;
            }

            byte[] value = input.ReadBytes().ToByteArray();
            output.WriteTag(tag);
            if (field.FieldType == FieldType.String) output.WriteString(Encoding.UTF8.GetString(value));
            else output.WriteBytes(ByteString.CopyFrom(WithSoundTexts(field.MessageType, value)));
            output.Flush();
        }

        return sound.ToArray();
    }
}
