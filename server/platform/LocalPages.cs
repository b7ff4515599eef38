using System.Globalization;
using System.Net;

namespace Tidewarden.Server;

/// <summary>
/// Small web pages that stand in for the community and the store. The game opens them with its player's ticket, so a click on a link
/// can be handed back to it: no system knows the game's links.
/// </summary>
internal sealed class LocalPages : Feature, IWebFeature, ILoginPart
{
    public const string Community = Root + "community", Rating = Root + "rating", Store = Root + "store";

    private const string Root = ServerDefaults.PagesPath, Open = Root + "open";
    private const string Purpose = "page ticket";
    private const int LongestLink = 1000;

    public string WebRoot => Root;

    /// <summary>A page in the game's colours.</summary>
    /// <param name="body">Markup: whatever came from outside must have been encoded.</param>
    public static WebPage Page(string title, string body) => new($$"""
        <!doctype html>
        <html lang="en">
        <meta charset="utf-8">
        <meta name="viewport" content="width=device-width, initial-scale=1">
        <meta name="referrer" content="no-referrer">
        <title>{{title}} - Tidewarden</title>
        <style>
          body { margin: 0; min-height: 100vh; background: linear-gradient(#2F9BF2, #DDF5FF 55%, #3FD3DC 55%, #1C9FE2); color: #2B4470;
                 font: 700 19px/1.4 ui-rounded, system-ui, sans-serif; display: grid; place-items: center; text-align: center }
          main { width: min(480px, 80vw); padding: 0 32px 20px; background: linear-gradient(#FFFAEC, #FFEBC6); border: 12px solid #2E97F0;
                 border-radius: 36px; box-shadow: 0 0 0 3px #123E86, 0 12px 30px #0A1C4080 }
          h1 { margin: -44px auto 24px; padding: 8px 32px; width: fit-content; color: #FFF; background: linear-gradient(#FF8E72, #E0403F);
               border: 3px solid #7E1A30; border-radius: 20px; text-shadow: 0 3px #7E1A30 }
          h2 { margin: 8px; color: #C26A00 }
          a { display: inline-block; padding: 12px 40px; color: #FFF; font-size: 26px; text-decoration: none; text-shadow: 0 2px #14602A;
              background: linear-gradient(#9BEB4A, #3FBF35); border: 3px solid #14602A; border-bottom-width: 8px; border-radius: 22px }
          a.second { font-size: 20px; background: linear-gradient(#76D2FF, #2A90F0); border-color: #124285; text-shadow: 0 2px #124285 }
          code { display: block; padding: 12px; background: #FFF; border-radius: 12px; font-size: 14px; overflow-wrap: anywhere; user-select: all }
          small { display: block; margin-top: 20px; color: #7A6A58 }
        </style>
        <main>
          <h1>{{title}}</h1>
          {{body}}
          <small>This page is a stand-in, made by the game's own server.</small>
        </main>
        </html>
        """);

    /// <summary>A button that hands one of the game's links to the game that opened the page; without a ticket, the link to copy.</summary>
    public static string LinkButton(WebCall call, string link, string label) => call.Fields.Text("from") is { Length: > 0 } ticket
        ? $"""<a href="/{Open}?from={Uri.EscapeDataString(ticket)}&amp;link={Uri.EscapeDataString(link)}">{label}</a>"""
        : LinkToCopy(link);

    /// <summary>The uid; 0 for a ticket that is not ours.</summary>
    public int OwnerOf(string ticket) => ticket.Split('.') is [var who, var signature] && Get<Signatures>().IsSigned(Purpose, who, signature)
        ? int.Parse(who, CultureInfo.InvariantCulture)
        : 0;

    /// <summary>Opens one of the game's links in the player's running game.</summary>
    public void HandLink(int uid, string link) => Pushes.Send(uid, new { msgType = "pageLink", link });

    public void AddToLogin(SignIn signIn, JsonObject reply) =>
        reply["pageTicket"] = $"{signIn.Player.Uid}.{Get<Signatures>().Sign(Purpose, $"{signIn.Player.Uid}")}";

    public WebPage? Answer(WebCall call) => call.Path switch
    {
        Community => Page("The harbour", $"<p>Ahoy, captain! A new gift washes up here every day.</p>{TodaysGift(call)}{RunningCodes(call)}"),
        Rating => Page("Thank you!", "<h2>&#9733; &#9733; &#9733; &#9733; &#9733;</h2><p>A store would ask for your review here. "
            + "Go back to the game: your reward is waiting.</p>"),
        Store => Page("The store", "<p>A store would offer the download here. Ask whoever gave you the game for its newest version.</p>"),
        Open => HandOver(call.Fields.Text("from"), call.Fields.Text("link")),
        _ => null,
    };

    private static string LinkToCopy(string link) =>
        $"<p>Start the game with this link as its argument:</p><code>{WebUtility.HtmlEncode(link)}</code>";

    private static string Describe(Prize prize) => prize.Key switch
    {
        Prop.Money => "a chest of coins",
        Prop.Energy => $"{prize.Amount} spins",
        _ => $"{prize.Amount} gems",
    };

    /// <summary>That of the player who has opened the page.</summary>
    private string LanguageOf(WebCall call) => Players.Find(OwnerOf(call.Fields.Text("from")))?.Language ?? "";

    private string TodaysGift(WebCall call) => Get<GiftLinks>().OfDay(Clock.Today) is { } gift
        ? $"<h2>Today: {string.Join(" and ", gift.Prizes.Select(Describe))}</h2>{LinkButton(call, gift.Link, "Collect")}"
            + $"<p>It keeps for {gift.Days} days, once for each captain.</p>"
        : "<h2>Nothing today</h2>";

    private string RunningCodes(WebCall call) => "<h2>Gift codes</h2>" + string.Concat(Get<GiftCodes>().Running(LanguageOf(call))
        .Select(running => $"<p>{WebUtility.HtmlEncode(running.Name)}</p><code>{WebUtility.HtmlEncode(running.Code)}</code>"));

    private WebPage? HandOver(string ticket, string link)
    {
        if (!link.StartsWith(ServerDefaults.LinkScheme, StringComparison.Ordinal) || link.Length > LongestLink) return null;
        int uid = OwnerOf(ticket);
        if (!Pushes.IsOnline(uid)) return Page("Nobody aboard", $"<p>Your game is not running.</p>{LinkToCopy(link)}");
        HandLink(uid, link);
        return Page("On its way!", "<p>Go back to the game. You can close this page.</p>");
    }
}
