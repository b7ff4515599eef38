using System.Net;

namespace Tidewarden.Server;

/// <summary>The page to which a shared link leads.</summary>
internal sealed class SharePages : Feature, IWebFeature
{
    public const string Show = "fbShare/show";

    public string WebRoot => ServerDefaults.CgiPath + "fbShare/";

    /// <summary>
    /// In the link's language, else in English, with the name of the card that it asks for. A type that has no row gets the words of an
    /// invitation.
    /// </summary>
    public (string Title, string Text) WordsOf(Form query)
    {
        ShareToMessageConfig row = Tables.Get<ShareToMessageConfigAry>(ConfigKeys.MessengerShare).Ary
            .Where(row => row.SubType == query.Text("type") || row.SubType == "InviteShare")
            .MinBy(row => (row.SubType != query.Text("type"), row.Language != query.Text("lang"), row.Language != "English"))!;
        return (row.MainTitle.Replace("{cardName}", query.Text("cardName")), row.SubTitle);
    }

    public WebPage? Answer(WebCall call)
    {
        if (call.Path != ServerDefaults.CgiPath + Show) return null;
        (string title, string text) = WordsOf(call.Fields);
        var writer = new PageWriter(Tables, call.Fields.Text("lang"));
        string sender = Players.Find(call.Fields.Int("uid"))?.Name ?? writer["share.somebody"];
        return writer.Page("share", $"<h2>{WebUtility.HtmlEncode(title)}</h2><p>{WebUtility.HtmlEncode(text)}</p>"
            + $"<p>{writer.Format("share.text", WebUtility.HtmlEncode(sender))}</p>");
    }
}
