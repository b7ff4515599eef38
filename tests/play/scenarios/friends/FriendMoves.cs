using Tidewarden.Client;

namespace Tidewarden.Play;

internal sealed class FriendMoves : RandomMoves
{
    private static readonly string[] Cards = ["spin", "money", "minishield", "repair", "repair nothingToRepair"];

    public override IEnumerable<string> ErrorsOfFaults => ["FailToUseCard"];

    public override IEnumerable<Errand> Errands =>
    [
        new("friends", ["befriend 4", "application 3", "spin-gift 3"],
        [
            "jump SendEnergy", "?FriendsPage/All", "?UIQuietMessageListPanel/Send", "?SocialSheet/Send", "FriendsPage/Applications",
            "?UI_MyNewFriends/Agree", "?UI_MyNewFriends/Ignore", "key escape", "FriendsPage/Advanced", "UI_AdvancedSearch/Search",
            "?UI_AdvancedSearch/Add", "key escape", "?FriendsPage/Avatar[0]", "?UI_UserInfoShow/Avatar", "click-at 320 100",
        ]),
        new("private-chat", ["befriend 2", "whisper Ahoy!"],
            ["jump SendEnergy", "Tabs/Chats", "ChatsPage/0", "Foot/Input", "type Hello!", "key enter"]),
        new("help-gifts", ["help-gift money", "help-gift spin", "help-gift minishield"],
            ["jump BuildIsland", "HelpGift", "UI_FriendHelpList/Claim", "ClaimAll"]),
    ];

    public override IEnumerable<(int Weight, Action Move)> Moves =>
    [
        (1, InGame(() => Visit(Chance.Pick(["friends", "friends", "Rank"])))),
        (1, InGame(() =>
        {
            DoIfPossible("server next-spin help");
            Do($"server next-help {Chance.Pick(Cards)}");
            Tap("WheelButton");
        })),
    ];

    public override void Prepare()
    {
        if (Chance.Value < 0.1f) Do("server round help");
        if (Chance.Value < 0.6f)
            Array.ForEach(["server befriend 4", "server spin-gift 3", "server help-gift money"], Do);
    }

    public override string Unrest() => FriendHelpMgr.Instance is { IsHelping: true } ? "a help is under way" : "";

    public override bool Leave()
    {
        if (Tap("BeyondFriendPanel/Sure")) return true;
        if (Tap("UI_UserInfoShow/Close")) return true; // a profile, opened from a list of friends
        bool isGuided = GuideMgr.Instance.IsForceGuideingById(GuideID.HelpUnlock);
        if (isGuided && FriendHelpAction.Instance.CurrentStage == FriendHelpActionStage.show) Tap("Card0/Body");
        else if (isGuided && Chance.Value < 0.6f) Do("click-at 320 660"); // the picked card, or the next words
        else if (FriendSteps.IsHelpReady && (isGuided || !UIManager.Instance.IsCovered(WinID.None)))
            Do("swipe-help");
        else return AttackTargetPanel.Instance is { SliderPanelVisible: true } && FriendHelpMgr.Instance.IsHelping && Tap("AttackTargetPanel/Close");
        return true;
    }

    private void Visit(string entry)
    {
        Tap("UI_Main/Menu");
        Do("frames 30");
        Tap("UIMenu/" + entry);
        Do("frames 30");
        Tap(Chance.Pick(["FriendsPage/All", "FriendsPage/Spin", "FriendsPage/Add", "FriendsPage/Applications", "FriendsPage/Avatar"]));
    }
}
