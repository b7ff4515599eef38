using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class ChartMoves : RandomMoves
{
    public override IEnumerable<string> ErrorsOfFaults => ["map_aerial_view_theme_new_"];

    public override IEnumerable<(int Weight, Action Move)> Moves => [(2, InGame(Explore))];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do($"server friends-on {Chance.Range(1, 6)} {Chance.Range(1, 5)}");
    }

    public override string Unrest() => UIMapAerialViewNew.Instance is null ? "" : "the sea chart is open";

    public override bool Leave() => Tap("UI_CheckIsland/Leave")
        || (!FindNewIslandMgr.Instance.IsUnderWay && !PopupMgr.Instance.PopupActive && Tap("UIMapAerialViewNew/Back"));

    private void Explore()
    {
        if (UIMapAerialViewNew.Instance is null)
        {
            Tap("NavBuild");
            Do("frames 30");
            Tap("MapAerialEntrance");
            Do($"frames {Chance.Range(10, 120)}");
        }

        for (int turns = Chance.Range(0, 3); turns > 0; turns--) Do($"turn-chart {Chance.Pick([1, -1])}");
        Tap([.. NodeSearch.Matches("UIMapAerialViewNew/Picture"), .. NodeSearch.Matches("FriendHeadIcon#0")]);
    }
}
