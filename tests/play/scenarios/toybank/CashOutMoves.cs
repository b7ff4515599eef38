using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class CashOutMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "Desk/Exchange", "Fair/Spin", "Tabs/Wheel", "Tabs/Withdraw", "Tiers/1", "Rows/ChannelItem/Go", "UI_EarningOnline/Log", "Container/Next",
        "UI_EarningOnlineWithdrawCashConfirm/Send", "UI_EarningOnlineWithdrawPhone/Get", "UI_EarningOnlineShare/Share", "List/Service", "List/Share",
        "Head/Retry", "Cards/1", "Island/Go", "UI_EarningOnline/Bell",
    ];

    private static readonly string[] News =
        ["cash-out friend", "cash-out sector 2", "cash-out sector 5", "cash-out sell-out 1", "push-reward redCoin 100"];

    public override IEnumerable<string> ErrorsOfFaults =>
    [
        $"_RSP ErrorCode:{(int)pb.ZALT_ERR.ERewardHasBeen}", // the application is settled while its player still shares it
        $"_RSP ErrorCode:{(int)pb.ZALT_ERR.ERewardNotHandle}", // a prize whose form was closed unsent still waits
    ];

    public override IEnumerable<Errand> Errands =>
    [
        new("toy-bank-withdrawal", ["activity start earningOnline 5d", "set redCoin 900"],
        [
            "earningOnline/Icon", "Desk/Exchange", "Name/Input", "type Wren", "Account/Input", "type SHELL-4242", "Container/Next",
            "UI_EarningOnlineWithdrawCashConfirm/Send", "?UI_EarningOnlineShare/Share", "key escape", "server cash-audit paid",
            "UI_EarningOnline/Log", "?List/Share", "?UI_EarningOnlineShare/Share", "?List/Service", "?UI_EarningOnlineFeedback/Input",
            "type How long?", "?UI_EarningOnlineFeedback/Send", "key escape",
        ]),
        new("toy-bank-wheel", ["activity start earningOnline 5d", "set redCoin 900"],
        [
            "earningOnline/Icon", "Tabs/Wheel", "server cash-out sector 5", "Fair/Spin", "wait 4", "UI_EarningOnlineWithdrawPhone/Get",
            "UI_EarningOnlineWithdrawPhoneConfirm/Ok",
        ]),
        new("toy-bank-invitation", ["activity start earningOnline 5d", "cash-out friend 3"],
        [
            "earningOnline/Icon", "Rows/ChannelItem[0]/Go", "UIEarningOnlineInvite/Share/Button", "?SocialSheet/People/1", "?SocialSheet/Send",
            "?UIEarningOnlineInvite/Cards/1", "?UIEarningOnlineInvite/Cards/2", "UIEarningOnlineInvite/Leave",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, () => Tap("earningOnline/Content/Icon")), (4, () => Tap(Chance.Pick(Buttons))),
        (1, InGame(() => Do("server " + Chance.Pick(News)))),
        (1, () => Fill("Name/Input")), (1, () => Fill("Account/Input")),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do($"server activity start {ActivityName.EarningOnline} {Chance.Range(1, 30)}m");
    }

    public override string Unrest() => UIManager.Instance?.IsWinOpened(WinID.UIEarningOnline) == true ? "the player is in the toy bank" : "";

    public override bool Leave() => Tap("UI_EarningOnline/Close");

    private void Fill(string field)
    {
        if (Tap(field)) Do($"type {Chance.Pick(["Wren", "abc", "SHELL-42"])}");
    }
}
