using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class OfferMoves : RandomMoves
{
    /// <summary>Without the two that greet the player late after a login: they would cover the counters while these are being compared.</summary>
    private static readonly string[] Events =
        ["payPackage", "firstPay", "multiPay", "achievePackage", "SingleRecharge", "cumuRecharge", "happy", "starBox"];

    private static readonly JumpType[] Ways =
    [
        JumpType.FirstPay, JumpType.MultiGiftBag, JumpType.SceneGiftBag, JumpType.SingleRecharge, JumpType.CumuRecharge, JumpType.ActivityConsume,
    ];

    private static readonly string[] Buttons =
    [
        "BtnGroup/Buy", "Buttons/Bottom", "TurnMoney", "TurnDiscount", "Tiers/Get", "Draw1", "Draw10", "List/Get",
        "UI_PayExtraTimes/Pay", "starBox/Icon", "UIGrowBox/Buy",
    ];

    private static readonly string[] Kinds = ["build", "destroy", "wheel", "wheel"];

    public override IEnumerable<string> ErrorsOfFaults => ["Load config fail"];

    public override IEnumerable<Errand> Errands =>
    [
        new("gem-lottery", ["activity start happy 5d", "next-prize 11"],
        [
            "jump ActivityConsume", "Draw1", "UI_ActivityReward/Claim", "Draw10", "wait 4", "UI_ActivityReward/Claim", "?Claim", "Container/Rewards",
            "?List/Get", "?BtnConfirm", "key escape",
        ]),
        new("pay-cumulation", ["activity start cumuRecharge 5d"],
            ["jump CumuRecharge", "Tiers/Pay", "gems_3/Buy", "Sheet/Yes", "home", "jump CumuRecharge", "Tiers/Get"]),
        new("recharge-drums", ["activity start SingleRecharge 4d"],
            ["jump SingleRecharge", "Buttons/Bottom", "wait 5", "?TurnMoney", "wait 3", "Buttons/Bottom", "Sheet/Yes", "wait 2", "?Buttons/Bottom"]),
        new("pay-again", ["activity start payPackage 5d", "next-multiplier 5", "offer wheel"],
            ["jump ShopDiamond", "gems_2/Buy", "Sheet/Yes", "wait 2", "UI_PayExtraTimes/Pay", "wait 6", "?UI_PayExtraTimes/Pay", "?Sheet/Yes"]),
        new("star-box", ["activity start starBox 5d"], ["jump GrowBox", "?Start", "home", "server box-grows 900", "jump GrowBox", "UIGrowBox/Buy"]),
        new("big-pack", ["activity start bigPack 4d"], ["jump BigPack", "Stage1/Buy", "BtnConfirm", "Stage2/Buy"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (1, InGame(() => Jump(Chance.Pick(Ways)))),
        (1, InGame(() => Do($"server offer {Chance.Pick(Kinds)}"))),
    ];

    public override void Prepare()
    {
        foreach (string id in Events)
            if (Chance.Value < 0.25f) Do($"server activity start {id} {Chance.Range(1, 90)}m");
    }

    // The cross of this window only asks whether the player really wants to leave.
    public override bool Leave() => NodeSearch.Find("UI_PayExtraTimes") is not null && Tap("UIConfirmOptionNoRole/RightBtn");
}
