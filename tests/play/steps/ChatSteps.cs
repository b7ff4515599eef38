using Tidewarden.Client;

namespace Tidewarden.Play;

public static class ChatSteps
{
    [Step("expect-chat", "the chat has signed in and is in the world room")]
    public static PlaySession ExpectChat(this PlaySession play) =>
        play.Until(() => MyChatMgr.Instance is { IsChatLoginSucc: true } chat && chat.IsJoinRoomSucc(MyChatMgr.RoomType.Global),
            () => "the chat is not there");

    [Step("write", "types a line into the open chat and presses Enter")]
    public static PlaySession Write(this PlaySession play, string rest) => play.Click("Foot/Input").Type(rest).Key(Key.Enter);

    [Step("report-last-line", "clicks the lowest report link")]
    public static PlaySession ReportLastLine(this PlaySession play)
    {
        play.ExpectInput().Expect("Report/ReportButton");
        Vector2 link = NodeSearch.Matches("Report/ReportButton").Select(node => node.ScreenCenter).MinBy(place => place.Y);
        return play.ClickAt(link.X + 20, link.Y);
    }

    [Step("expect-private-lines", "the latest private chat has so many lines")]
    public static PlaySession ExpectPrivateLines(this PlaySession play, int count, double limit = PlaySession.DefaultLimit)
    {
        return play.Until(() => Count() == count, () => $"it has {Count()}", limit);

        static int Count() => MyChatMgr.Instance.PersonalChatList is [var latest, ..] ? latest.MsgCount : 0;
    }

    [Step("expect-waiting", "the menu counts so many messages and mails")]
    public static PlaySession ExpectWaiting(this PlaySession play, int messages, int mails)
    {
        return play.Until(() => Counts() == (messages, mails), () => $"it counts {Counts()}");

        static (int, int) Counts() => (MessageCenterMgr.Instance.systemRewardCount, MessageCenterMgr.Instance.canHandleMailCount);
    }
}
