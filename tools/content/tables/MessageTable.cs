using System.Collections;
using Google.Protobuf;
using Google.Protobuf.Reflection;

namespace Tidewarden.Content;

/// <summary>Fills a table's <c>pb</c> message from its file.</summary>
internal static class MessageTable
{
    public static IMessage Read(ContentBuild build, TableFile file)
    {
        var table = (IMessage)Activator.CreateInstance(TypeOf(file))!;
        FieldDescriptor rows = table.Descriptor.FindFieldByNumber(1);
        FieldDescriptor[] fields;
        try
        {
            fields = [.. file.Columns.Select(column => FieldOf(rows.MessageType, column))];
        }
        catch (FormatException error)
        {
            throw file.Source.Error(file.HeadLine, error.Message);
        }

        foreach (TableFile.Row row in file.Rows)
        {
            IMessage message = Create(rows.MessageType);
            build.Try(() => file.ReadCells(row, (column, cell) => Set(message, fields[column], cell)));
            ((IList)rows.Accessor.GetValue(table)).Add(message);
        }
        return table;
    }

    private static Type TypeOf(TableFile file)
    {
        TableFile.Directive? named = file.Directives.Find(directive => directive.Name == "@message");
        string name = named?.Arguments.FirstOrDefault() ?? file.Source.Name + "ConfigAry";
        return (named == null ? Wire.ConfigKeys.TypeOf(file.Source.Name + ".bytes") : null)
            ?? typeof(pb.I18NLocalConfig).Assembly.GetType("pb." + name)
            ?? throw file.Source.Error(named?.Line ?? 0, $"there is no message pb.{name}");
    }

    private static FieldDescriptor FieldOf(MessageDescriptor message, string name) => message.FindFieldByName(name)
        ?? throw new FormatException($"{message.FullName} has no field \"{name}\", only {FieldNames(message)}");

    private static string FieldNames(MessageDescriptor message) =>
        string.Join(", ", message.Fields.InFieldNumberOrder().Select(field => field.Name));

    private static IMessage Create(MessageDescriptor message) => (IMessage)Activator.CreateInstance(message.ClrType)!;

    private static void Set(IMessage message, FieldDescriptor field, string text)
    {
        if (field.IsRepeated)
            foreach (string item in Cells.List(text))
                ((IList)field.Accessor.GetValue(message)).Add(ValueOf(field, item));
        else
            field.Accessor.SetValue(message, ValueOf(field, text));
    }

    private static object ValueOf(FieldDescriptor field, string text) => field.FieldType switch
    {
        FieldType.Int32 or FieldType.SInt32 or FieldType.SFixed32 => Cells.Whole<int>(text),
        FieldType.Int64 or FieldType.SInt64 or FieldType.SFixed64 => Cells.Whole<long>(text),
        FieldType.UInt32 or FieldType.Fixed32 => Cells.Whole<uint>(text),
        FieldType.UInt64 or FieldType.Fixed64 => Cells.Whole<ulong>(text),
        FieldType.Float => (float)Cells.Real(text),
        FieldType.Double => Cells.Real(text),
        FieldType.Bool => Cells.Flag(text),
        FieldType.String => Cells.Text(text),
        FieldType.Bytes => ByteString.CopyFromUtf8(Cells.Text(text)),
        FieldType.Enum => EnumOf(field.EnumType, text),
        _ => MessageOf(field.MessageType, text),
    };

    private static object EnumOf(EnumDescriptor type, string text) =>
        (int.TryParse(text, out int number) ? type.FindValueByNumber(number) : type.FindValueByName(text)) is { } value
            ? Enum.ToObject(type.ClrType, value.Number) : throw new FormatException($"{type.FullName} has no value \"{text}\"");

    private static IMessage MessageOf(MessageDescriptor type, string text)
    {
        IMessage message = Create(type);
        foreach ((string name, string value) in Cells.Members(text)) Set(message, FieldOf(type, name), value);
        return message;
    }
}
