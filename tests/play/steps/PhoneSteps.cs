using System.Text.RegularExpressions;
using Tidewarden.App;
using Tidewarden.Client;

namespace Tidewarden.Play;

/// <summary>What lies around the game: its command line, links, pages, notifications and reports.</summary>
public static partial class PhoneSteps
{
    private static (Uri? Address, string Text) _shown;

    [Step("start-with", "like start, with these arguments; gift-link stands for today's")]
    public static PlaySession StartWith(this PlaySession play, string rest)
    {
        play.StartClient();
        AppOptions.Parse(rest.Split(' ').Select(word => word == "gift-link" ? play.Server.Control.Run(word) : word)).ApplyToClient();
        return play.Frames(2);
    }

    [Step("open-link", "a link reaches the running game: one written out, or the answer of a control command (open-link gift-link 5)")]
    public static PlaySession OpenLink(this PlaySession play, string rest)
    {
        DesktopLinks.Receive(rest.Contains("://") ? rest : play.Server.Control.Run(rest));
        return play.Frames(1);
    }

    [Step("expect-web-page", "the page that the game opened last in the browser contains this")]
    public static PlaySession ExpectWebPage(this PlaySession play, string rest) =>
        Shown(play).Contains(rest) ? play : throw new PlayFailure($"the page says {Shown(play)}");

    [Step("click-web-page", "clicks the first link of that page, or the one with these words, in the browser")]
    public static PlaySession ClickWebPage(this PlaySession play, string rest = "")
    {
        Match link = Href().Matches(Shown(play)).FirstOrDefault(found => found.Groups[2].Value.Contains(rest))
            ?? throw new PlayFailure("the page has no such link");
        play.OpenedAddresses.Add(new Uri(LastPage(play), System.Net.WebUtility.HtmlDecode(link.Groups[1].Value)));
        Shown(play);
        return play;
    }

    [Step("expect-report", "the collector has a line or an event that contains this")]
    public static PlaySession ExpectReport(this PlaySession play, string rest) => play.Until(
        () => Time.Frame % 15 == 0 && play.Server.Control.Run($"reports 1 {rest}") != "",
        () => $"there is only:\n{play.Server.Control.Run("reports")}");

    [Step("window-focus", "the window gains or loses the focus")]
    public static PlaySession WindowFocus(this PlaySession play, bool hasFocus)
    {
        Application.SetFocus(hasFocus);
        return play.Frames(1);
    }

    [Step("expect-device", "to the server the device is none, token or listening")]
    public static PlaySession ExpectDevice(this PlaySession play, string state) =>
        play.Until(() => play.Server.Control.Run("device") == state, () => $"it is {play.Server.Control.Run("device")}", limit: 30);

    [Step("expect-window-title", "the news in the window's title contains this; with none, there is no news")]
    public static PlaySession ExpectWindowTitle(this PlaySession play, string rest) =>
        play.Until(() => rest == "none" ? GameWindow.Notice == "" : GameWindow.Notice.Contains(rest), () => $"it says \"{GameWindow.Notice}\"");

    [Step("console", "runs a command of the debug console, as the chat's field does")]
    public static PlaySession ConsoleCommand(this PlaySession play, string rest) =>
        GameDebuger.ExcuteCommand(rest) ? play.Frames(1) : throw new PlayFailure("that is no command");

    [Step("expect-settings", "the volumes and the chat bar's switch, as \"music=0.8 sound=0 chat=True\"")]
    private static void ExpectSettings(PlaySession play, string rest)
    {
        static string Found() => FormattableString.Invariant(
            $"music={Settings.music:0.##} sound={Settings.sound:0.##} chat={MyChatMgr.Instance.CanShowChatTip}");
        play.Until(() => Found() == rest, Found, limit: 0);
    }

    [Step("expect-music-volume", "the game's music is on, as loud as the settings say, or off")]
    private static void ExpectMusicVolume(PlaySession play, string state) => play.Until(
        () => Math.Abs(AudioPlayer.Instance.GetMusicVolume() - (state == "on" ? Settings.music : 0)) < 0.001f,
        () => $"it is {AudioPlayer.Instance.GetMusicVolume()}", limit: 0);

    /// <summary>The text of the page at an address, fetched as a browser would.</summary>
    public static string Fetch(this PlaySession play, Uri address)
    {
        using WebRequest request = WebRequest.Get(address.AbsoluteUri).Send();
        play.Until(() => request.IsDone, () => $"{address} does not answer");
        return request.Succeeded ? request.Text : throw new PlayFailure($"{address}: {request.Error}");
    }

    // Each opening is fetched once: asking for a page can do something.
    private static string Shown(PlaySession play)
    {
        if (!ReferenceEquals(_shown.Address, LastPage(play))) _shown = (LastPage(play), play.Fetch(LastPage(play)));
        return _shown.Text;
    }

    private static Uri LastPage(PlaySession play) => play.OpenedAddresses is [.., var last] ? last : throw new PlayFailure("no page has been opened");

    [GeneratedRegex("<a href=\"([^\"]*)\"[^>]*>([^<]*)")]
    private static partial Regex Href();
}
