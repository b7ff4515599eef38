namespace Tidewarden.Server;

/// <summary>The tables FruitRules and FruitBatches, which say what their numbers mean.</summary>
internal sealed class FruitRules() : RuleTable("FruitRules")
{
    public double FindPercent => Get<DayOfPlay>().FindPercent(Rule("findsADay"));
    public int Kinds => Rule();
    public int ScarceKinds => Rule();
    public int Wait => Rule();
    public int SkipPrice => Rule();
    public int Skips => Rule();

    public IReadOnlyList<FruitBatch> Batches => Tables.Rows<FruitBatch>("FruitBatches");
}

/// <param name="Needs">How many fruits each order asks for.</param>
/// <param name="Prizes">One for each order.</param>
internal sealed record FruitBatch(int Batch, int[] Needs, string[] Prizes, long[] Amounts, string[] Box, long[] BoxAmounts);
