using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The hamster's party and the wish tree.</summary>
internal sealed class PartyMoves : RandomMoves
{
    private static readonly (string Id, string Prop)[] Events = [(ActivityName.DodivUvozi, "razur"), (ActivityName.WishTree, "wishBall")];

    private static readonly string[] Buttons =
    [
        "dodivUvozi/Icon", "Scroll/wishTree", "UIRazurLotteryPanel/One", "UIRazurLotteryPanel/Many", "UIRazurLotteryPanel/Film",
        "UIRazurLotteryPanel/Carrots",
        "Draws/Grand", "Packs/Pack", "Buttons/One", "Buttons/Many", "Tree/Tap", "NoticeEntrance", "UIWishTreeEntireReward/Get",
        "UI_ActivityReward/Claim",
    ];

    private static readonly string[] News = ["live 5 partying", "live 3 wishing", "send ServerMsg lottery", "send ServerMsg wishTree"];

    public override IEnumerable<Errand> Errands =>
    [
        new("party", ["activity start dodivUvozi 5d", "set razur 40"],
        [
            "jump RazurLottery", "?UIRazurLotteryPanel/Film", "?AdConsentSheet/Sheet/Allow", "wait 20", "?UIRazurLotteryPanel/One",
            "UIRazurLotteryPanel/Many", "wait 4", "?Claim", "?Claim", "?UIRazurLotteryFucUnlockTipsPanel/Ok", "?Draws/Box[0]/Tap",
            "?Draws/Box[1]/Tap", "UIRazurLotteryPanel/Carrots", "?Packs/Pack[0]/Buy", "?UIRazurLotteryPanel/Rules", "key escape",
        ]),
        new("wish-tree", ["activity start wishTree 5d", "set wishBall 40", "all-wishes 440"],
        [
            "jump WishTree", "?LargeBtn", "Buttons/One", "UI_ActivityReward/Claim", "Buttons/Many", "UI_ActivityReward/Claim", "?Claim",
            "EntireTarget/3/Tap", "?UIWishTreeEntireReward/Get", "key escape", "?SelfTarget/0/Tap", "NoticeEntrance", "key escape", "Introduce",
            "key escape",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (1, () => Tap($"Draws/Box[{Chance.Range(0, 2)}]/Tap")),
        (1, () => Tap($"SelfTarget/{Chance.Range(0, 4)}/Tap")),
        (1, () => Tap($"EntireTarget/{Chance.Range(0, 7)}/Tap")),
        (1, InGame(() => Do($"server push-reward {Chance.Pick(Events).Prop} {Chance.Range(1, 12)}"))),
        (1, InGame(() => Do("server " + Chance.Pick(News)))),
    ];

    public override void Prepare()
    {
        foreach ((string id, string prop) in Events)
        {
            if (Chance.Value < 0.5f) continue;
            Do($"server activity start {id} {Chance.Range(1, 60)}m");
            Do($"server set {prop} {Chance.Range(0, 40)}");
        }
    }

    /// <summary>The day's orb counts once the tree has told of it.</summary>
    public override void Check()
    {
        foreach ((string id, string prop) in Events)
        {
            if (!ActivityCenterMgr.Instance.IsActivityShow(id) || WishTreeMgr.Instance.enterReward is not null) continue;
            Do("expect-online");
            Do("expect-owned " + prop);
        }
    }
}
