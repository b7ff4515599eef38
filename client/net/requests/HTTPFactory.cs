namespace Tidewarden.Client;

/// <summary>Gives an operation that answers the request without the server, or null to let it go out.</summary>
public delegate HTTPOperation? LocalResponder(string gameUrl, Form? wwwForm, float timeout, bool processErrorCodeByDefault, byte[]? reqProtoBytes);

/// <summary>Chooses the class of each request's operation.</summary>
public static class HTTPFactory
{
    static HTTPFactory() => World.Resetting += () => Local = null;

    /// <summary>Asked first. The tutorial stands here while it plays the server's part.</summary>
    public static LocalResponder? Local { get; set; }

    public static HTTPOperation CreateOperation(
        string gameUrl, Form? wwwForm, float timeout, bool processErrorCodeByDefault, byte[]? reqProtoBytes = null) =>
        Local?.Invoke(gameUrl, wwwForm, timeout, processErrorCodeByDefault, reqProtoBytes)
        ?? new HTTPOperation(gameUrl, wwwForm, timeout, processErrorCodeByDefault, reqProtoBytes);
}
