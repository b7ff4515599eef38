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

    // Its cross only asks whether the player means it.
    public override bool Leave() => NodeSearch.Find("UI_PayExtraTimes") is not null && Tap("UIConfirmOptionNoRole/RightBtn");
}
