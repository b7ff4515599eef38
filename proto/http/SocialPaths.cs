namespace Tidewarden.Wire;

/// <summary>The stand-in social platform, below the server's address. Every call carries "access_token"; a refusal has "error".</summary>
public static class SocialPaths
{
    public const string Root = "social/";

    /// <summary>Questions: whom a request would reach, what a link's post would look like, and a user's picture.</summary>
    public const string People = Root + "people", Preview = Root + "preview", Picture = Root + "picture";

    public const string Request = Root + "request", Post = Root + "post", Message = Root + "message", Delete = Root + "delete";

    /// <summary>"deed" is one of the three below, and "group" a name for the first, else the group's id.</summary>
    public const string Group = Root + "group";

    public const string OpenGroup = "open", JoinGroup = "join", LookAtGroup = "look";

    /// <summary>What the caller is to a group.</summary>
    public const string Owner = "owner", Member = "member", Outsider = "outsider";

    /// <summary>The filter for those who do not play yet.</summary>
    public const string NonUsers = "app_non_users";

    /// <summary>The reasons of a refusal.</summary>
    public const string Unavailable = "unavailable", SignedOut = "signedOut", Stranger = "stranger", BadLink = "badLink";
}
