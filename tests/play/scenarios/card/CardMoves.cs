using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class CardMoves : RandomMoves
{
    private static readonly string[] Prizes = ["guardCardBox-1 1", "guardCardBox-2 1", "guardCard-101 1", "guardCard-108 2", "guardCardGod 1"];
    private static readonly string[] Events = ["guardCardExchange", "legendaryGuardCard", "cardPresent"];

    public override IEnumerable<Errand> Errands =>
    [
        new("card-gift", ["card 101 5", "befriend 3"],
        [
            "NavGuardCard", "GroupItem[0]/Open", "Cards/CardSmall[1]", "Container/Send", "UITradeFriendList/Send", "UIGuardCardSendConfirm/LargeBtn",
            "key escape", "server friend-card 104", "server friend-card", "?Head/Buttons/Message", "key escape",
        ]),
        new("card-exchange", ["card 101 9", "card 102 9", "card 207 9", "activity start guardCardExchange 3d"],
        [
            "NavGuardCard", "Head/Buttons/Exchange", "Spare/Rules", "key escape", "Row2/Take", "101/Plus", "Container/All", "Container/Take",
            "?RightBtn",
        ]),
        new("gold-card-swap", ["card 207 9", "activity start legendaryGuardCard 3d", "befriend 3"], ["jump GoldCardExchange", "GoldCard/Trade"]),
        new("card-upgrade", ["card-upgrade 1"], []), // it opens at the login
        new("card-prize", ["card-group 7", "grant guardCardGod 1"], []), // the check opens the album
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (2, InGame(() =>
        {
            // Cards are shown by something that the player has opened, so never during a spin or the round that follows.
            if (!Global.userData.IsOnNoviceGuide && Wheel.Instance.Alive()?.IsPlaying != true)
                Do($"reward {Chance.Pick(Prizes)}");
        })),
        (2, InGame(() =>
        {
            if (!GuideMgr.Instance.IsGuideing && NavigationMgr.Instance.IsOnWheelPage) Tap("NavGuardCard");
            Do("wait 1");
            Tap("GroupItem/Open");
        })),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.5f) Do("server unlock guardCard");
        if (Chance.Value < 0.4f) Do("server card 101 9");
        if (Chance.Value < 0.4f) Do($"server activity start {Chance.Pick(Events)}");
    }

    // Help cards, or the pets' window that the player was about to see, may cover a won card; its button is then tried only now and then.
    public override bool Leave() =>
        Tap("UIGuardCardUpgradeConfirm/Claim") || Tap("UIGuardCardUpgrade/Claim")
        || (FriendHelpMgr.Instance is not { IsHelping: true } && !UIPetMgr.Instance.Active || Chance.Value < 0.3f)
        && (Tap("UIGuardCardGainCard/Gain/Button") || Tap("UIGainUniversalCard/Content/Gain"));

    public override void Check()
    {
        if (!GuardCardMgr.Instance.IsDataBack) return;

        Do("expect-online");
        if (GuardCardMgr.Instance.GetCanGetRewardGroupId() >= 0)
        {
            // The album claims the prize of a complete group. Cards in that prize count once they are shown, which waits while a wild card is used.
            Do("click NavGuardCard");
            ComeToRest();
            Do("expect-online");
        }

        // The album asks which wild cards are left.
        Do("click NavGuardCard");
        Do("expect-cards");
    }
}
