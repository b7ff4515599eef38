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
        "Tabs/Targets", "TargetsPage/ClaimAll", "TargetsPage/Rank", "Stage1/Common", "Stage2/Island", "Stage3/Common", "Stage4/Island",
        "Buttons/Rank", "UI_UnionRankPanel/Stars", "UI_UnionRankPanel/Help", "UI_UnionRankRewardPanel/Collect", "UnionChampionshipRankPanel/Members",
        "UnionChampionshipRewardPanel/Collect",
    ];

    public override IEnumerable<string> ErrorsOfFaults =>
    [
        $"ErrorCode:{(int)pb.ZALT_ERR.EFamilySendReceived}", // another member has given the asked prop first
        $"UnionRequest ErrorCode:{(int)pb.ZALT_ERR.EFamilyExist}", // the name of a union that the player has left
    ];

    public override IEnumerable<Errand> Errands =>
    [
        new("union-found", ["set diamond 900", "set star 95"],
        [
            "server union-remove", "jump Union", "?UI_UnionMemberHandlePanel/Ok", "Content/Create", "Container/Flag", "Flags/6", "Container/Name",
            "type Wild Crew", "Container/Create", "Tabs/Home", "wait 2", "?UI_UnionCreateGroupPanel/Close", "Buttons/Members", "Tools/Settings",
            "Stars/Right", "Container/Modify", "key escape", "server union-applicant 3", "Buttons/Members", "Tools/Messages", "?List/Accept",
            "?List/Ignore", "key escape", "?Container/List/1", "?Buttons/Post", "?UI_UnionMemberHandlePanel/Ok",
        ]),
        new("union-join", [],
        [
            "server union-remove", "jump Union", "?UI_UnionMemberHandlePanel/Ok", "UI_NoUnionPanel/List/0", "server union-answer yes", "Foot/Apply",
            "key escape", "wait 65", "?Tabs/Home", "?Sign/Open",
        ]),
        new("union-target", ["union-join member Gull Watch", "activity start familyTree 5d", "union-target 95"],
        [
            "jump Union", "server union-target 300 mate", "Tabs/Targets", "?Stage1/Common", "?TargetsPage/ClaimAll", "TargetsPage/Rank", "key escape",
        ]),
        new("union-season", ["union-join member Salty Dogs", "union-season begin 2d", "union-contribute 120"],
        [
            "jump Union", "Tabs/Home", "Buttons/Rank", "UI_UnionRankPanel/Stars", "UI_UnionRankPanel/Help", "key escape", "key escape",
            "server union-season end", "wait 3", "?Container/Collect", "?BtnConfirm", "server union-season begin 2d", "server union-contribute 120",
        ]),
        new("union-cup", ["union-join member Salty Dogs", "activity start unionStarComp 1d", "union-cup 500"],
        [
            "jump UnionChampion", "UnionChampionshipRankPanel/Members", "key escape", "server activity end unionStarComp", "minimise 700",
            "jump UnionChampion", "?Content/Collect",
        ]),
        new("union-group", ["union-join chief Gull Watch"],
        [
            "jump Union", "wait 2", "?UI_UnionCreateGroupPanel/Close", "Tabs/Home", "Head/Group", "?Container/Confirm", "wait 1", "?Head/Group",
            "?Buttons/Invite", "?Buttons/Remove", "?UIConfirmOption/RightBtn",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("NavUnion")),
        (3, () => Tap(Chance.Pick(Buttons))),
        (1, Name),
        (1, InGame(Hear)),
    ];

    public override void Prepare()
    {
        foreach (string activity in (string[])["familyTree", "unionStarComp"])
            Do($"server activity start {activity} {Chance.Pick(["4m", "25m", "6d"])}");
    }

    private void Name()
    {
        if (Tap("UI_UnionCreatePanel/Name") && InputField.Focused is not null) Do($"type Crew {Chance.Range(1, 99)}");
    }

    private void Hear()
    {
        string news = Chance.Pick(News);
        string activity = news.StartsWith("union-target") ? "familyTree"
            : news.StartsWith("union-cup") ? "unionStarComp"
            : "";
        if (activity != "" && !Play.Server.Control.Run("activity list").Contains($"{activity}: run")) return; // it is over
        if (Play.Server.Control.Run("union") != "none" || news.StartsWith("union-join") || news == "union-card")
            Do("server " + news);
    }
}
