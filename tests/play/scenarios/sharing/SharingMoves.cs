using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class SharingMoves : RandomMoves
{
    private static readonly string[] Events = [ActivityName.BingoInvite, ActivityName.Recruitment, ActivityName.CallBack, ActivityName.Invite];
    private static readonly JumpType[] Ways = [JumpType.BingoInvite, JumpType.Recruitment, JumpType.CallBack];

    public override IEnumerable<Errand> Errands =>
    [
        new("recruits", ["activity start recruitment 5d", "recruit 3"],
        [
            "jump Recruitment", "?UISmallWin/RightBtn", "?UISmallWin/RightBtn", "?UISmallWin/RightBtn", "?UIRecruitment/Invite",
            "?SocialSheet/People/1", "?SocialSheet/Send", "server recruit-escapes", "?UIRecruitment/Check", "?UISmallWin/LeftBtn",
            "?SocialSheet/Send", "?UIRecruitment/Rules", "key escape",
        ]),
        new("bingo", ["activity start bingoInvite 5d"],
        [
            "jump BingoInvite", "?UI_BingoInviteGuidePanel/InviteBtn", "?UI_BingoInviteMainPanel/Invite", "?SocialSheet/People/1",
            "?SocialSheet/Send", "server somebody-joins 3", "key escape", "home", "jump BingoInvite", "?Board/PrizeItem",
            "?UI_BingoInviteMainPanel/Rules", "key escape",
        ]),
        new("recall", ["activity start callBack 5d", "somebody-leaves 5"],
        [
            "jump CallBack", "ContentRecall/Recall", "?SocialSheet/Send", "server somebody-returns 4", "home", "jump CallBack",
            "?ContentRecall/Scroll/Button", "?Rewards/1/Box",
        ]),
        new("share-help", ["befriend 4"], ["open UIAskForHelp", "?UIAskForHelp/AskHelp", "?SocialSheet/Send", "?UIAskForHelp/Close"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("SocialSheet/Send")), (1, InGame(() => Do("server social-fail"))), (1, InGame(() => Do("open-invite"))),
        (2, InGame(() => Jump(Chance.Pick(Ways)))), (1, () => Tap("Board/PrizeItem")),
        (1, InGame(() => Do($"server {Chance.Pick(["somebody-joins", "somebody-returns", "somebody-leaves", "recruit", "recruit-escapes"])}"))),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.6f) return;
        foreach (string id in Events) Do($"server activity start {id} {Chance.Range(1, 20)}m");
    }

    public override bool Leave() => Tap("SocialSheet/Cancel");
}
