using System.Runtime.CompilerServices;

namespace Tidewarden.Server;

/// <summary>The tables FruitRules and FruitBatches, which say what their numbers mean.</summary>
internal sealed class FruitRules : Feature
{
    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public int Kinds => Rule();
    public int ScarceKinds => Rule();
    public int Wait => Rule();
    public int SkipPrice => Rule();
    public int Skips => Rule();

    public IReadOnlyList<FruitBatch> Batches => Tables.Rows<FruitBatch>("FruitBatches");

    private int Rule([CallerMemberName] string name = "") =>
        Tables.Rows<Row>("FruitRules").First(row => row.Name.Equals(name, StringComparison.OrdinalIgnoreCase)).Value;

    private sealed record Row(string Name, int Value);
}

/// <param name="Needs">How many fruits each order asks for.</param>
/// <param name="Prizes">One for each order.</param>
internal sealed record FruitBatch(int Batch, int[] Needs, string[] Prizes, long[] Amounts, string[] Box, long[] BoxAmounts);
