namespace Tidewarden.Play;

internal sealed class ChampionshipMoves : RandomMoves
{
    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("starComp/Content/Icon")),
        (1, InGame(() => Do($"server next-spin {Chance.Pick(["shield", "help"])}"))),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server activity start starComp 1h");
    }
}
