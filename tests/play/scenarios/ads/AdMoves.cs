using Tidewarden.Wire;

namespace Tidewarden.Play;

internal sealed class AdMoves : RandomMoves
{
    private static readonly string[] Ways =
        ["Storage/Chest/Open", "LotteryOffer/Lottery", "UIAdvertisingStorage/Open", "WatchAd", "UIConfirmAdvertising/Watch"];

    /// <summary>The server refuses a film's reward if a fault has kept it from hearing that the film was watched.</summary>
    public override IEnumerable<string> ErrorsOfFaults => [$"videoAD/reward ErrorCode:{(int)pb.ZALT_ERR.EVideoadRewardOutPop}"];

    public override IEnumerable<Errand> Errands =>
    [
        new("ad-chest", ["store-prize steal", "store-prize attack"],
            ["UIMainEntrance/Storage/Chest/Open", "UIAdvertisingStorage/Open", "?AdConsentSheet/Sheet/Allow", "wait 20", "?AdPlayer/Close"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, InGame(() => Tap(Chance.Pick(Ways)))),
        (1, InGame(() => Do($"server next-ad {Chance.Pick(AdPaths.Behaviours)}"))),
    ];

    public override string Unrest() => (NodeSearch.Find("AdPlayer") ?? NodeSearch.Find("AdConsentSheet")) is null ? "" : "an ad is on the screen";

    public override bool Leave() => Tap("AdConsentSheet/Sheet/Deny") || Tap("AdPlayer/Question/Leave") || Tap("AdPlayer/Close");
}
