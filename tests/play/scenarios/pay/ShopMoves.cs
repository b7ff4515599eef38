using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class ShopMoves : RandomMoves
{
    private static readonly string[] Props = ["heart", "miniShield", "snowBall", "speaker"];
    private static readonly string[] Sales = ["money", "energy", "prop", "diamond"];

    public override IEnumerable<string> ErrorsOfFaults => ["[pay] failed: "];

    public override IEnumerable<Errand> Errands =>
    [
        new("point-card", ["country vn"],
        [
            "jump ShopDiamond", "gems_1/Buy", "Pin/Field", "type 111122223333", "Serial/Field", "type 1001", "Amount/Choice", "OpenList/1",
            "UIUpayPointCardRechargePanel/Confirm", "UIUpayPointCardRechargeConfirmPanel/Container/Field", "type 20000", "key enter",
            "UIUpayPointCardThirdConfirmPanel/Confirm", "UIPayResultPanel/Ok",
        ]),
        new("card-chest", ["set money 900000000"],
            ["jump ShopGuardCardBox", "wait 2", "box_2/Buy", "UIShopCardBoxVerify/Stepper/Plus", "?UIShopCardBoxVerify/Buy"]),
        new("point-card-help", ["country vn"], ["jump ShopDiamond", "gems_1/Buy", "Container/Guide", "key escape", "Container/Rule", "key escape"]),
        new("subscription", ["activity start subscribe 5d", "vip 0s"],
            ["VipSubscriptionEntrance/Icon", "RuleBtn", "key escape", "SubscribeBtn", "Sheet/Yes", "?UIVipSubscriptionReward/Get"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, InGame(Browse)),
        (1, InGame(() =>
        {
            if (IsFree) Do($"quick-buy {Chance.Pick(Props)}");
        })),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do($"server sale {Chance.Pick(Sales)} {Chance.Pick(["40s", "2h"])}");
    }

    public override string Unrest() => PayController.s_paying ? "a payment runs" : "";

    public override bool Leave() => PhoneSheet.IsStanding && (Tap("Sheet/Yes") || Tap("Sheet/No"));

    private void Browse()
    {
        Jump(Chance.Pick([JumpType.ShopMoney, JumpType.ShopEnergy, JumpType.ShopItem, JumpType.ShopDiamond, JumpType.ShopGuardCardBox]));
        Do("wait 1");
        for (int press = 0; press < 2 && Tap(NodeSearch.Matches("Buy").Concat(NodeSearch.Matches("Sheet/Yes"))); press++)
            Do("wait 0.8");
    }
}
