namespace Tidewarden.Play;

internal sealed class UnionMoves : RandomMoves
{
    private static readonly string[] News =
    [
        "union-join", "union-join elder", "union-join chief", "union-appoint member", "union-appoint deputy", "union-applicant", "union-remove",
        "union-contribute 200", "union-card", "union-target 150", "union-target 400 mate", "union-cup 5", "union-season begin 2d", "union-season end",
        "union-season week",
    ];

    private static readonly string[] Buttons =
    [
        "UI_NoUnionPanel/List/Apply", "UI_NoUnionPanel/List/0", "Content/Create", "UI_UnionCreatePanel/Create", "Approve/Right", "Sign/Open",
        "Buttons/Members", "Tools/Messages", "Tools/Settings", "Tools/Quit", "UI_UnionInfoPanel/List/1", "Foot/Recruit", "Foot/Apply",
        "Buttons/Post", "Buttons/Demation", "Buttons/Fire", "Buttons/Transfer", "UI_UnionMemberHandlePanel/Ok", "List/Accept", "List/Ignore",
        "Tabs/Targets", "TargetsPage/ClaimAll", "TargetsPage/Rank", "Stage1/Common", "Stage2/Island", "Stage3/Common", "Stage4/Island", "Buttons/Rank",
        "UI_UnionRankPanel/Stars", "UI_UnionRankPanel/Help", "UI_UnionRankRewardPanel/Collect", "UnionChampionshipRankPanel/Members",
        "UnionChampionshipRewardPanel/Collect",
    ];

    public override IEnumerable<string> ErrorsOfFaults => ["UnionRequest ErrorCode"];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("NavUnion")),
        (3, () => Tap(Chance.Pick(Buttons))),
        (1, Name),
        (1, InGame(Hear)),
    ];

    public override void Prepare()
    {
        foreach (string activity in (string[])["familyTree", "unionStarComp"]) Do($"server activity start {activity} {Chance.Pick(["2h", "6d"])}");
    }

    private void Name()
    {
        if (Tap("UI_UnionCreatePanel/Name") && InputField.Focused is not null) Do($"type Crew {Chance.Range(1, 99)}");
    }

    private void Hear()
    {
        string news = Chance.Pick(News);
        string activity = news.StartsWith("union-target") ? "familyTree" : news.StartsWith("union-cup") ? "unionStarComp" : "";
        if (activity != "" && !Play.Server.Control.Run("activity list").Contains($"{activity}: run")) return; // it is over
        if (Play.Server.Control.Run("union") != "none" || news.StartsWith("union-join") || news == "union-card") Do("server " + news);
    }
}
