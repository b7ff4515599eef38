namespace Tidewarden.Play;

internal sealed class RewardMoves : RandomMoves
{
    private static readonly string[] Prizes = ["money 5000", "tili 7", "diamond 3 money 900 tili 2", "chestBox-3 1", "wishBall 2"];
    private static readonly string[] ForNextLogin = ["system-reward money 500", "owe hardwork", "owe welcome"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, InGame(() => Do($"reward {Chance.Pick(Prizes)}"))),
        (1, InGame(() => Do($"server {Chance.Pick(ForNextLogin)}"))),
    ];

    /// <summary>Compares the properties whose totals the client always knows. Those of the snowy cove it learns only there.</summary>
    public override void Check()
    {
        Do("expect-online");
        Do("expect-owned heart speaker miniShield tongjiling summon");
    }
}
