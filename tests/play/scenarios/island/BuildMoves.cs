using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class BuildMoves : RandomMoves
{
    public override IEnumerable<Errand> Errands =>
    [
        new("mini-shield", ["set miniShield 3", "island 9 3 3 3 3 3"],
        [
            "jump BuildIsland", "BottomContainer/MiniShield", "?UI_UseMiniShieldTips/Confirm", "Mask/Card3/ItemContainer", "?UIUseMiniShield/Confirm",
        ]),
        new("island-rush", ["activity start planetUpgrade 5d", "island 9", "nearly-finish"],
        [
            "jump BuildIsland", "?PlanetUpgrade", "UI_PlanetUpgrade/Build", "Card5", "wait 8", "ButtonTakeReward", "UINewIsland/Sail",
            "?SocialSheet/Send",
        ]),
        new("last-island", ["island 30", "nearly-finish"], ["jump BuildIsland", "Card5", "wait 8", "UI_IslandMax/Camera", "UIMaxIslandShare/Share"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves => [(3, InGame(Build))];

    public override void Prepare()
    {
        if (Chance.Value < 0.4f) Do($"server island {Chance.Pick(["3 5 5 5 4 4", "29 5 5 5 5 4", "30 5 5 5 4 4"])}");
        if (Chance.Value < 0.5f) Do("server set money 90000000");
        if (Chance.Value < 0.5f) Do("server activity start planetUpgrade");
    }

    public override string Unrest() => BuildMgr.Instance is { IsRequesting: true } ? "a purchase is under way" : "";

    public override bool Leave() => !RewardMgr.Instance.IsDisplayingReward && Tap("UINewIsland/Sail");

    public override void Check() => Do("expect-built");

    /// <summary>Some purchases in a row, which now and then finish the island.</summary>
    private void Build()
    {
        Tap("NavBuild");
        Do("frames 30");
        for (int cards = Chance.Range(1, 6); cards > 0 && NavigationMgr.Instance.IsOnBuildPage; cards--)
            Tap([.. NodeSearch.Matches("ItemContainer"), .. NodeSearch.Matches("RepairButton/Repair")]);
    }
}
