using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The sea monster: in and out, shots of any length, and whatever else there is to press.</summary>
internal sealed class DungeonMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "dungeon/Container", "Bottom/Summon", "Bottom/Summon", "Rules/Rewards", "Rules/Friends", "Rules/Rule", "Panel/Exit", "UI_DungeonBattle/Invite",
        "UI_DungeonInvite/Invite", "Running/Join", "Over/Detail",
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (2, Shoot),
    ];

    public override string Unrest() => DungeonMgr.Instance?.IsStage(DungeonStage.OutOfDungeon) == false ? "the player is with the sea monster" : "";

    public override bool Leave() => Tap("UI_DungeonRewardGet/Claim") || Tap("Panel/Exit");

    private void Shoot()
    {
        if (NodeSearch.Find("Cannon/Touch") is { } cannon)
            Do($"swipe {cannon.ScreenCenter.X:0} {cannon.ScreenCenter.Y:0} 0 0 {Chance.Pick(["0.1", "0.5", "1.3"])}");
    }
}
