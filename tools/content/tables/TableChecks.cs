namespace Tidewarden.Content;

/// <summary>The rules that a table states for itself in its <c>@</c> lines.</summary>
internal sealed class TableChecks(ContentBuild build, TableFile table, IReadOnlyDictionary<string, TableFile> allTables)
{
    public void Run()
    {
        foreach (TableFile.Directive rule in table.Directives)
            build.Try(() =>
            {
                try
                {
                    Check(rule);
                }
                catch (FormatException error)
                {
                    throw table.Source.Error(rule.Line, $"{rule.Name}: {error.Message}");
                }
            });
    }

    private void Check(TableFile.Directive rule)
    {
        switch (rule.Name, rule.Arguments)
        {
            case ("@message", [_]):
                break;
            case ("@unique", [_, ..] columns):
                Unique(columns);
                break;
            case ("@required", [_, ..] columns):
                foreach (string column in columns)
                    foreach (TableFile.Row row in table.Rows.Where(row => row.Cells[IndexOf(table, column)] == ""))
                        Refuse(row.Line, $"{column} is empty");
                break;
            case ("@text", [_, ..] columns):
                foreach (string column in columns) Each(column, build.Texts.Has, "is no key of the English texts");
                break;
            case ("@range", [var column, var range]) when range.Split("..") is [var from, var to]:
                double least = from == "" ? double.MinValue : Cells.Real(from);
                double most = to == "" ? double.MaxValue : Cells.Real(to);
                Each(column, value => Cells.Real(value) >= least && Cells.Real(value) <= most, $"is not in {range}");
                break;
            case ("@ascending", [var column]):
                Ascending(column);
                break;
            case ("@sum", [var column, var total]):
                double sum = Values(table, column).Sum(value => Cells.Real(value.Text));
                if (Math.Abs(sum - Cells.Real(total)) > 1e-6)
                    Refuse(rule.Line, $"{column} adds up to {sum}, not to {total}");
                break;
            case ("@rows", [var count]):
                if (table.Rows.Count != Cells.Whole<int>(count))
                    Refuse(rule.Line, $"the table has {table.Rows.Count} rows, not {count}");
                break;
            case ("@blocks", [var column, var count]):
                foreach (var block in Values(table, column).GroupBy(value => value.Text).Where(block => block.Count() % Cells.Whole<int>(count) != 0))
                    Refuse(block.First().Line, $"{column} {block.Key} has {block.Count()} rows, which is no multiple of {count}");
                break;
            case ("@ref", [var column, var target, .. var condition])
                when target.Split('.') is [var name, var key] && condition is [] or ["if", _, _, ..]:
                TableFile other = allTables.GetValueOrDefault(name) ?? throw new FormatException($"there is no table \"{name}\"");
                Each(column, Values(other, key).Select(value => value.Text).ToHashSet().Contains, $"is no {key} of {name}", condition);
                break;
            case ("@needs", [("text" or "picture") and var kind, var pattern, .. var condition]) when condition is [] or ["if", _, _, ..]:
                Needs(kind, pattern, condition);
                break;
            default:
                throw new FormatException("no such check, or not with these arguments: see docs/content.md");
        }
    }

    private void Unique(string[] columns)
    {
        var seen = new Dictionary<string, int>();
        foreach (TableFile.Row row in table.Rows)
        {
            string key = string.Join(", ", columns.Select(column => $"{column} {row.Cells[IndexOf(table, column)]}"));
            if (!seen.TryAdd(key, row.Line)) Refuse(row.Line, $"{key} stands in line {seen[key]} already");
        }
    }

    private void Needs(string kind, string pattern, string[] condition)
    {
        // Pictures are missing in numbers when another fault has kept them from being made.
        if (kind == "picture" && build.Errors.Any(error => !error.File.StartsWith($"content/{TableSet.Folder}/", StringComparison.Ordinal))) return;
        Func<string, bool> exists = kind == "text" ? build.Texts.Has : build.Assets.Select(asset => asset.Name).ToHashSet().Contains;
        foreach (TableFile.Row row in RowsOf(table, condition))
        {
            string name = table.Columns.Zip(row.Cells).Aggregate(pattern, (text, cell) => text.Replace($"{{{cell.First}}}", cell.Second));
            if (!exists(name)) Refuse(row.Line, $"there is no {kind} \"{name}\"");
        }
    }

    private void Ascending(string column)
    {
        List<(int Line, string Text)> values = [.. Values(table, column)];
        foreach (var (before, value) in values.Zip(values.Skip(1)))
            if (Cells.Real(value.Text) < Cells.Real(before.Text))
                Refuse(value.Line, $"{column}: {value.Text} is less than the {before.Text} before it");
    }

    private void Each(string column, Func<string, bool> holds, string otherwise, params string[] condition)
    {
        foreach ((int line, string text) in Values(table, column, condition).Where(value => !holds(value.Text)))
            Refuse(line, $"{column}: \"{text}\" {otherwise}");
    }

    private void Refuse(int line, string reason) => build.Report(table.Source.Error(line, reason));

    /// <summary>All values of a column, those of a list one by one.</summary>
    private static IEnumerable<(int Line, string Text)> Values(TableFile file, string column, params string[] condition)
    {
        int index = IndexOf(file, column);
        return RowsOf(file, condition).SelectMany(row => Cells.List(row.Cells[index]).Select(item => (row.Line, Cells.Text(item))));
    }

    /// <param name="condition">"if", a column and values: the rows that have one of them there. Empty for all rows.</param>
    private static IEnumerable<TableFile.Row> RowsOf(TableFile file, string[] condition) => condition is [_, var column, .. var values]
        ? file.Rows.Where(row => Cells.List(row.Cells[IndexOf(file, column)]).Intersect(values).Any())
        : file.Rows;

    private static int IndexOf(TableFile file, string column) =>
        Array.IndexOf(file.Columns, column) is >= 0 and var index ? index
            : throw new FormatException($"{file.Source.Name} has no column \"{column}\"");
}
