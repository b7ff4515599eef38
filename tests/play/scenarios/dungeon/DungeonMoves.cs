using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The sea monster: in and out, shots of any length, and whatever else there is to press.</summary>
internal sealed class DungeonMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "dungeon/Container", "Bottom/Summon", "Bottom/Summon", "Rules/Rewards", "Rules/Friends", "Rules/Rule", "Panel/Exit",
        "UI_DungeonBattle/Invite", "UI_DungeonInvite/Invite", "Running/Join", "Over/Detail",
    ];

    private static readonly string[] WaysOut =
        ["UI_DungeonRewardGet/Claim", "LargeBtn", "UI_DungeonInvite/Invite", "Panel/Exit", "Bottom/Summon", "UI_DungeonBattle/Invite",
        "Cannon/Touch"];

    public override void Prepare()
    {
        // On the seventh island the monster must be claimed first. Whoever is past it has it at once.
        if (Chance.Value < 0.3f) Do("server island 8 3 3 3 3 2");
    }

    public override IEnumerable<Errand> Errands =>
    [
        new("sea-monster", ["befriend 4", "monster-friend lost", "monster-friend won"],
        [
            "jump Dungeon", "wait 3", "Rules/Friends", "key escape", "Rules/Rewards", "key escape", "Rules/Rule", "key escape", "Bottom/Summon",
            "LargeBtn", "wait 6", "?UI_DungeonBattle/Invite", "?UI_DungeonInvite/Invite", "Cannon/Touch", "wait 2", "server monster hp 30",
            "server monster-shot 9", "wait 6", "?UI_DungeonRewardGet/Claim", "wait 2", "?UIConfirmAdvertising/Close",
        ]),
        new("monster-wins", ["befriend 4"],
        [
            "jump Dungeon", "wait 3", "Bottom/Summon", "LargeBtn", "wait 6", "Cannon/Touch", "Panel/Exit", "wait 3", "server monster left 10",
            "?Bottom/Summon", "wait 14", "key escape",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (2, Shoot),
        (1, InGame(() => SetOut(JumpType.Dungeon))),
    ];

    public override string Unrest() => DungeonMgr.Instance?.IsStage(DungeonStage.OutOfDungeon) == false ? "the player is with the sea monster" : "";

    /// <summary>In a lesson the way out is closed, and only what it points at can be pressed.</summary>
    public override bool Leave() => Unrest() != "" && Tap(WaysOut.Select(NodeSearch.Find).OfType<Node>().Where(IsOpen).Take(1));

    private static bool IsOpen(Node node) => PointerCast.TopMost(node.ScreenCenter)?.Node == node;

    private void Shoot()
    {
        if (NodeSearch.Find("Cannon/Touch") is { } cannon)
            Do($"swipe {cannon.ScreenCenter.X:0} {cannon.ScreenCenter.Y:0} 0 0 {Chance.Pick(["0.1", "0.5", "1.3"])}");
    }
}
