namespace Tidewarden.Play;

/// <summary>The union's store, and what members ask of each other and give.</summary>
internal sealed class UnionGiftMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "Tabs/Store", "Tabs/Home", "Stall/Talk", "Goods/Good[1]/Buy", "Goods/Good[4]/Buy", "Count/More", "UIUnionExchangePropPanel/LargeBtn",
        "UI_UnionChatArea/Ask", "Tab/ShotBird", "Tab/Fruit", "Tab/GuardCard", "PieceProps/3/Off", "FruitProps/2/Off", "CardContainer/Card",
        "SendRequest", "Bubble/Give", "Info/Add", "UIUnionReceiveDotation/LargeBtn",
    ];

    public override IEnumerable<Errand> Errands =>
    [
        new("union-store", ["union-join member Gull Watch", "union-contribute 900"],
        [
            "jump Union", "Tabs/Store", "Stall/Talk", "Goods/Good[1]/Buy", "Count/More", "UIUnionExchangePropPanel/LargeBtn", "BtnConfirm",
            "Goods/Good[3]/Buy", "?UIUnionExchangePropPanel/LargeBtn", "ContributionContainer/Rank", "key escape",
        ]),
        new("union-asks",
        [
            "union-join member Gull Watch", "activity start pic 5d", "activity start fruit 5d", "stock piece 9 0 9", "stock fruit 9 0 9",
            "card 101 5",
        ],
        [
            "jump Union", "Tabs/Home", "UI_UnionChatArea/Ask", "PieceProps/2/Off", "SendRequest", "server union-give", "UI_UnionChatArea/Ask",
            "Tab/Fruit", "FruitProps/3/Off", "SendRequest", "server union-ask piece 1", "server union-ask guardCard 101", "wait 1", "?Bubble/Give",
            "?Bubble/Give", "start", "home", "jump Union", "?UISmallWin/LargeBtn", "?Info/Add", "?UISmallWin/LargeBtn",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (3, () => Tap(Chance.Pick(Buttons))),
        (1, InGame(() =>
        {
            if (Play.Server.Control.Run("union") != "none") Do("server union-ask");
        })),
    ];
}
