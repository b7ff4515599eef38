using System.Text.Json.Nodes;

namespace Tidewarden.Content;

/// <summary>A table that only the game server reads: its columns carry their types, and it becomes JSON.</summary>
internal static class ServerTable
{
    public static JsonArray Read(ContentBuild build, TableFile file)
    {
        Func<string, JsonNode>[] readers =
        [
            .. file.Types.Select((type, column) => ReaderOf(type)
                ?? throw file.Source.Error(file.HeadLine,
                    $"\"{file.Columns[column]}\" needs a type: :int, :real, :text or :bool, with [] for a list")),
        ];
        var rows = new JsonArray();
        foreach (TableFile.Row row in file.Rows)
        {
            var values = new JsonObject();
            for (int column = 0; column < readers.Length; column++)
                if (file.Types[column] is [.., '[', ']']) values[file.Columns[column]] = new JsonArray();
            build.Try(() => file.ReadCells(row, (column, cell) => values[file.Columns[column]] = readers[column](cell)));
            rows.Add(values);
        }
        return rows;
    }

    private static Func<string, JsonNode>? ReaderOf(string? type) => type switch
    {
        "int" => text => Cells.Whole<long>(text),
        "real" => text => Cells.Real(text),
        "text" => text => Cells.Text(text),
        "bool" => text => Cells.Flag(text),
        [.. var item, '[', ']'] when ReaderOf(item) is { } read => text => new JsonArray([.. Cells.List(text).Select(read)]),
        _ => null,
    };
}
