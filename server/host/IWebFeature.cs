namespace Tidewarden.Server;

/// <summary>A feature that answers plain web requests below a root of its own: no session, no cipher. Each is a transaction.</summary>
internal interface IWebFeature
{
    /// <summary>Below the server's address, ending in "/". Faults leave it alone unless they name it.</summary>
    string WebRoot { get; }

    /// <summary>Whether it takes only POST requests. Any web page can have a browser send a GET, as the address of a picture.</summary>
    bool IsPostedTo => false;

    /// <summary>Null when there is nothing at that path.</summary>
    WebPage? Answer(WebCall call);
}

/// <param name="Path">With the root.</param>
/// <param name="Fields">Of the posted form, or else of the address.</param>
internal sealed record WebCall(string Path, Form Fields, Caller Caller);

internal sealed record WebPage(string Body, string ContentType = "text/html; charset=utf-8")
{
    public static WebPage Json(object value) => new(Server.Json.From(value).ToJsonString(), "application/json");
}
