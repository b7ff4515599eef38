using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>The round of the wheel's help sector: the player picks a card and swipes it onto a friend's island.</summary>
public static class FriendSteps
{
    /// <summary>The card lies before an island that has come to rest, and nothing covers it.</summary>
    public static bool IsHelpReady => FriendHelpMgr.Instance is { IsHelping: true }
        && FriendHelpAction.Instance.CurrentStage == FriendHelpActionStage.readyToUse && AttackIslandMgr.Instance.IsAtRest
        && AttackTargetPanel.Instance is { Visible: true, SliderPanelVisible: false } && GameStateMgr.Instance.InputEnabled;

    [Step("spin-help", "spins a help with this card (spin, money, minishield, repair), and perhaps a refusal (server help), until the wheel stands")]
    public static PlaySession SpinHelp(this PlaySession play, string rest)
    {
        play.Server.Control.Run("next-help " + rest);
        return play.Spin(WheelItemType.Help).ExpectLanding();
    }

    [Step("pick-card", "taps one of the four help cards, from 0, as soon as they lie")]
    public static PlaySession PickCard(this PlaySession play, int index)
    {
        string path = $"Card{index}/Body";
        return play.Until(() => NodeSearch.Find(path)?.Get<PointerBox>() is not null, () => "the help cards do not lie").Click(path);
    }

    [Step("expect-help-ready", "the help card waits before an island for its swipe")]
    public static PlaySession ExpectHelpReady(this PlaySession play, double limit = 30) =>
        play.Until(() => IsHelpReady, () => $"the help is at {FriendHelpAction.Instance.CurrentStage}", limit);

    [Step("help-another", "in the open list of friends, chooses the first who can be helped in place of the shown island's owner")]
    public static PlaySession HelpAnother(this PlaySession play) =>
        play.Click($"ScrollRect/AttackButton[{NodeSearch.Matches("ScrollRect/AttackButton").ToList().FindIndex(IsOffered)}]");

    [Step("swipe-help", "swipes the help card onto the island, as soon as it waits")]
    public static PlaySession SwipeHelp(this PlaySession play) => play.ExpectHelpReady().Swipe(320, 240, 0, 300, 0.2);

    [Step("follow-swipe-hint", "swipes the help card up from where a guide's hand comes down")]
    public static PlaySession FollowSwipeHint(this PlaySession play)
    {
        const string Mark = "UIGuide/Drag/FingerDown";
        play.ExpectHelpReady().Expect(Mark);
        Vector2 start = NodeSearch.Find(Mark)!.ScreenPosition;
        return play.Swipe(start.X, start.Y, 0, 200, 0.2);
    }

    private static bool IsOffered(Node button) => button.Require<Button>().Interactable;
}
