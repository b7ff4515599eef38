using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The snowy cove: pulls of every kind, and whatever else there is to press.</summary>
internal sealed class SlingshotMoves : RandomMoves
{
    private static readonly string[] Buttons =
    [
        "Main/Rules", "Main/Friends", "Main/Exchange", "Bottom/Messages", "Bottom/Wand", "Main/Balls", "Exit/Back", "Return/Back", "FriendRow/Visit",
        "VadedIvorView/Exchange", "ExchangeRow/Look",
    ];

    private static readonly string[] WaysOut = ["LargeBtn", "Return/Back", "Exit/Back"];

    public override IEnumerable<Errand> Errands =>
    [
        new("charms", ["activity start slingshot 5d", "chime no-lesson", "stock baby 9 9 9 9 9 0", "befriend 4"],
        [
            "jump VadedIvor", "wait 3", "?UIConfirmOptionWithProperty/LargeBtn", "Main/Exchange", "ExchangeRow[0]/Open", "?VadedIvorRewardPanel/Once",
            "BtnConfirm", "?VadedIvorRewardPanel/Close", "VadedIvorExchangePanel/Trade", "UITradeFriendList/0/Send", "UIDonatePanel/Choose",
            "Props/ChooseItem[0]", "UIDonatePanel/LargeBtn", "server friend-asks baby 5 3", "?UITradeFriendList/Close",
            "VadedIvorExchangePanel/Messages", "?VadedIvorMessagePanel/Look", "?RightBtn",
        ]),
        new("friends-chime", ["activity start slingshot 5d", "chime no-lesson", "befriend 4", "set snowBall 20"],
        [
            "jump VadedIvor", "wait 3", "?UIConfirmOptionWithProperty/LargeBtn", "server friend-throws 7", "Main/Friends",
            "?VadedIvorFriendPanel/Shots/Open", "key escape", "VadedIvorFriendPanel/0/Visit", "wait 4", "swipe 320 279 0 -150 0.3", "wait 4",
            "Return/Back",
        ]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, () => Tap(Chance.Pick(Buttons))),
        (3, Pull),
        (1, InGame(() => SetOut(JumpType.VadedIvor))),
        (1, InGame(() => Do(Chance.Pick(["server push-reward snowBall 3", "server live 3 ChimePeople", "server live 2 TradingPeople"])))),
    ];

    public override void Prepare() => Do($"server activity start slingshot {Chance.Pick(["4m", "25m", "5d"])}");

    public override string Unrest() => VadedIvorContext.Instance.View is null ? "" : "the player is in the snowy cove";

    /// <summary>The buttons are covered during the first shots; the back key works.</summary>
    public override bool Leave()
    {
        if (Unrest() == "" || GuideMgr.Instance.IsGuideing) return false;
        if (!Tap(WaysOut.Select(NodeSearch.Find).OfType<Node>().Where(node => PointerCast.TopMost(node.ScreenCenter)?.Node == node).Take(1)))
            Do("key escape");
        return true;
    }

    private void Pull()
    {
        if (Unrest() != "")
            Do($"swipe 320 279 {Chance.Range(-120, 121)} {Chance.Range(-200, 40)} {Chance.Pick(["0.1", "0.4"])}");
    }
}
