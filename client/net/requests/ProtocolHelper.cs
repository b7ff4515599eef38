using System.Globalization;
using System.Text;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using pb;

namespace Tidewarden.Client;

/// <summary>Messages to bytes, back, and to text for the log. For any thread.</summary>
public static class ProtocolHelper
{
    private const int BlanksPerLevel = 2;

    public static byte[]? Serialize(IMessage? message) => message?.ToByteArray();

    /// <exception cref="WireException">The bytes are no such message.</exception>
    public static T? Deserialize<T>(byte[]? bytes) where T : class, IMessage, new() => bytes is null ? null : Messages.Parse<T>(bytes);

    public static T Copy<T>(T source) where T : IDeepCloneable<T> => source.Clone();

    /// <summary>A field a line. The head of a call holds the session's keys, and is masked, like fields that the schema marks.</summary>
    public static string ToString(object? instance, int rootIndentLevel = 0)
    {
        var text = new StringBuilder();
        Print(Indent(text, rootIndentLevel), instance, rootIndentLevel);
        return text.ToString();
    }

    private static void Print(StringBuilder text, object? value, int level)
    {
        switch (value)
        {
            case RpcHead or RequestHead:
                text.Append(Redactor.Mask);
                break;
            case IMessage message:
                text.Append("{\n");
                foreach (FieldDescriptor field in message.Descriptor.Fields.InDeclarationOrder())
                {
                    object? shown = field.GetOptions()?.DebugRedact == true ? Redactor.Mask : field.Accessor.GetValue(message);
                    Print(Indent(text, level + 1).Append(field.Name).Append(':'), shown, level + 1);
                }

                Indent(text, level).Append('}');
                break;
            case IList list:
                text.Append("[\n");
                for (int i = 0; i < list.Count; i++)
                    Print(Indent(text, level + 1).Append('[').Append(i).Append("]:"), list[i], level + 1);
                Indent(text, level).Append(']');
                break;
            case ByteString bytes:
                text.Append(bytes.Length).Append(" bytes");
                break;
            case Enum named:
                text.Append(Messages.NameOf(named));
                break;
            default:
                text.Append(Convert.ToString(value, CultureInfo.InvariantCulture));
                break;
        }
        text.Append('\n');
    }

    private static StringBuilder Indent(StringBuilder text, int level) => text.Append(' ', level * BlanksPerLevel);
}
