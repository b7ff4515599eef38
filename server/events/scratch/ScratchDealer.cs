namespace Tidewarden.Server;

/// <summary>Prints the cards, so that numbers and prizes agree: a field wins just when its number is a lucky one.</summary>
internal sealed class ScratchDealer : Feature
{
    public const int Fields = 6, LuckyNumbers = 3;

    private const int HighestNumber = 30;

    /// <summary>The energy that the best card pays: two icons, and the highest prize four times, three times over.</summary>
    public long MostEnergy => 12 * Prizes.Where(row => row.Prize == Prop.Energy).Max(row => row.Amount);

    private IReadOnlyList<PrizeRow> Prizes => Tables.Rows<PrizeRow>("ScratchPrizes");

    /// <param name="order">"win", "lose", "icons" (two of them, and two wins), "clovers" (the icons alone), or "" for chance.</param>
    public DealtCard Deal(Player player, int multiple, string order = "")
    {
        var rules = Get<ScratchCards>().Rules;
        int[] numbers = [.. Enumerable.Range(1, HighestNumber)];
        for (int i = 0; i < LuckyNumbers + Fields; i++)
        {
            int other = Dice.Between(i, HighestNumber - 1);
            (numbers[i], numbers[other]) = (numbers[other], numbers[i]);
        }

        int[] lucky = numbers[..LuckyNumbers];
        return new DealtCard
        {
            Lucky = lucky,
            Kept = multiple,
            Fields = [.. Enumerable.Range(0, Fields).Select(index =>
            {
                ScratchCardPositionType kind = KindOf(order, index, rules);
                return new ScratchField
                {
                    Kind = kind,
                    Number = kind switch
                    {
                        ScratchCardPositionType.Win => Dice.Pick(lucky),
                        ScratchCardPositionType.NoWin => numbers[LuckyNumbers + index],
                        _ => 0,
                    },
                    Prize = Draw(player),
                };
            })],
        };
    }

    private ScratchCardPositionType KindOf(string order, int index, ScratchRules rules)
    {
        int roll = Dice.Between(0, 99);
        return order switch
        {
            "win" => index is 1 or 4 ? ScratchCardPositionType.Win : ScratchCardPositionType.NoWin,
            "icons" => index switch
            {
                0 or 3 => ScratchCardPositionType.Multiple,
                2 or 5 => ScratchCardPositionType.Win,
                _ => ScratchCardPositionType.NoWin,
            },
            "clovers" => index is 0 or 3 ? ScratchCardPositionType.Multiple : ScratchCardPositionType.NoWin,
            "lose" => ScratchCardPositionType.NoWin,
            _ when roll < rules.WinPercent => ScratchCardPositionType.Win,
            _ when roll < rules.WinPercent + rules.IconPercent => ScratchCardPositionType.Multiple,
            _ => ScratchCardPositionType.NoWin,
        };
    }

    private Prize Draw(Player player)
    {
        PrizeRow row = Dice.Pick(Prizes, row => row.Weight);
        return Rewards.Sized(player, row.Prize, row.Amount);
    }

    private sealed record PrizeRow(string Prize, long Amount, int Weight);
}

internal sealed record ScratchRules(
    string[] Sources, int[] Tickets, int Target, int BarCards, int Bars, int PackCards, int PackPrice, int DealPrice, int CardPrice,
    int KeepPrice, int KeepCards, int WinPercent, int IconPercent, int FirstCards);
