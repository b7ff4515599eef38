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

    private static readonly string[] WaysOut =
        ["UI_DungeonRewardGet/Claim", "LargeBtn", "UI_DungeonInvite/Invite", "Panel/Exit", "Bottom/Summon", "UI_DungeonBattle/Invite", "Cannon/Touch"];

    public override void Prepare()
    {
        // Before the fourth island there is no monster.
        if (Chance.Value < 0.3f) Do("server island 4 3 3 3 3 2");
    }

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (2, Shoot),
        (1, InGame(SetOut)),
    ];

    public override string Unrest() => DungeonMgr.Instance?.IsStage(DungeonStage.OutOfDungeon) == false ? "the player is with the sea monster" : "";

    /// <summary>In a lesson the way out is closed, and only what it points at can be pressed.</summary>
    public override bool Leave() => Unrest() != "" && Tap(WaysOut.Select(NodeSearch.Find).OfType<Node>().Where(IsOpen).Take(1));

    private static bool IsOpen(Node node) => PointerCast.TopMost(node.ScreenCenter)?.Node == node;

    private void SetOut()
    {
        if (IsFree && PointerDispatch.Enabled && GameStateMgr.Instance.UIMainVisible && !AttackSteps.IsInRound) Do("set-out-for-cove");
    }

    private void Shoot()
    {
        if (NodeSearch.Find("Cannon/Touch") is { } cannon)
            Do($"swipe {cannon.ScreenCenter.X:0} {cannon.ScreenCenter.Y:0} 0 0 {Chance.Pick(["0.1", "0.5", "1.3"])}");
    }
}
