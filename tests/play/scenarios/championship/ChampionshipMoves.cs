namespace Tidewarden.Play;

internal sealed class ChampionshipMoves : RandomMoves
{
    public override IEnumerable<Errand> Errands =>
    [
        new("championship", ["activity start starComp 1d", "activity start starComp 4d"],
        [
            "starComp/Content/Icon", "?Scene/Help", "key escape", "home", "server next-spin shield", "WheelButton", "wait 8",
            "server championship score 1200", "minimise 70", "home", "starComp/Content/Icon", "?Boxes/Box1/Box", "home",
            "server activity end starComp", "start", "home", "?starComp/Content/Icon", "?IslandChampionRewardPanel/Claim",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("starComp/Content/Icon")),
        (1, InGame(() => DoIfPossible($"server next-spin {Chance.Pick(["shield", "help"])}"))),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server activity start starComp 1h");
    }
}
