using System.Text.RegularExpressions;

namespace Tidewarden.Content;

/// <summary>A table as it is written: lines of checks, a row of column names, rows of cells.</summary>
internal sealed class TableFile
{
    private static readonly Regex Bar = new(@"(?<!\\)\|");

    public sealed record Row(int Line, string[] Cells);

    public sealed record Directive(int Line, string Name, string[] Arguments);

    public TableFile(SourceFile source)
    {
        Source = source;
        string[]? head = null;
        foreach ((int line, string text) in source.Lines())
        {
            if (text[0] == '@')
            {
                string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
                Directives.Add(new Directive(line, words[0], words[1..]));
                continue;
            }
            string[] cells = [.. Bar.Split(text).Select(cell => cell.Trim().Replace("\\|", "|"))];
            if (head == null)
            {
                head = cells;
                HeadLine = line;
            }
            else if (cells.Length == head.Length) Rows.Add(new Row(line, cells));
            else throw source.Error(line, $"this row has {cells.Length} cells, the table has {head.Length} columns");
        }
        if (head == null) throw source.Error(0, "a table needs a row of column names");
        Columns = [.. head.Select(column => column.Split(':')[0].Trim())];
        Types = [.. head.Select(column => column.Split(':', StringSplitOptions.TrimEntries).ElementAtOrDefault(1))];
        if (Columns.CountBy(column => column).FirstOrDefault(column => column.Value > 1).Key is { } twice)
            throw source.Error(HeadLine, $"the column \"{twice}\" is given twice");
    }

    public SourceFile Source { get; }

    public int HeadLine { get; }

    public string[] Columns { get; }

    /// <summary>What stands behind the colon of each column's name, if anything.</summary>
    public string?[] Types { get; }

    public List<Row> Rows { get; } = [];

    public List<Directive> Directives { get; } = [];

    /// <summary>Reads the filled cells of a row. What <paramref name="read"/> refuses is reported with line and column.</summary>
    public void ReadCells(Row row, Action<int, string> read)
    {
        for (int column = 0; column < Columns.Length; column++)
        {
            try
            {
                if (row.Cells[column] != "") read(column, row.Cells[column]);
            }
            catch (FormatException error)
            {
                throw Source.Error(row.Line, $"{Columns[column]}: {error.Message}");
            }
        }
    }
}
