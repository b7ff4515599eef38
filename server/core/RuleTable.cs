using System.Runtime.CompilerServices;

namespace Tidewarden.Server;

/// <summary>
/// A feature with a table of numbers, content/tables/server/NAME.txt: a property that returns <see cref="Rule"/> is the row of its own name.
/// </summary>
internal abstract class RuleTable(string table) : Feature
{
    private IReadOnlyList<Row>? _readFrom;
    private Dictionary<string, int> _values = [];

    protected int Rule([CallerMemberName] string name = "")
    {
        IReadOnlyList<Row> rows = Tables.Rows<Row>(table);
        if (_readFrom != rows)
        {
            _readFrom = rows;
            _values = rows.ToDictionary(row => row.Name, row => row.Value, StringComparer.OrdinalIgnoreCase);
        }

        return _values[name];
    }

    /// <summary>A number drawn between the rows NAMEMin and NAMEMax.</summary>
    protected int Between(string name) => Dice.Between(Rule(name + "Min"), Rule(name + "Max"));

    protected sealed record Row(string Name, int Value);
}
