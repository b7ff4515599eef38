namespace Tidewarden.Play;

/// <summary>The union's store, and what members ask of each other and give.</summary>
internal sealed class UnionGiftMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "Tabs/Store", "Tabs/Home", "Stall/Talk", "Goods/Good[1]/Buy", "Goods/Good[4]/Buy", "Count/More", "UIUnionExchangePropPanel/LargeBtn",
        "UI_UnionChatArea/Ask", "Tab/ShotBird", "Tab/Fruit", "Tab/GuardCard", "PieceProps/3/Off", "FruitProps/2/Off", "CardContainer/Card", "SendRequest",
        "Bubble/Give", "Info/Add", "UIUnionReceiveDotation/LargeBtn",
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
