namespace Tidewarden.Client;

/// <summary>Stands in for the messenger's plug-in.</summary>
internal static class DesktopMessenger
{
    /// <param name="texts">Title, subtitle, picture, the button's text and its link.</param>
    public static string ShareToMessengerNormal(IReadOnlyList<string> texts)
    {
        if (texts is not [var title, var subtitle, _, _, var link]) return "wrong arguments";
        CoroutineProxy.Start(SocialDialogs.Message(title, subtitle, link, static () => FacebookMessengerUtils.s_receiver?.OnShareResult("done")));
        return "started";
    }
}
