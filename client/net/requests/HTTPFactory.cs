namespace Tidewarden.Client;

/// <summary>Gives an operation that answers the request without the server, or null to let it go out.</summary>
public delegate HTTPOperation? LocalResponder(string gameUrl, Form? wwwForm, float timeout, bool processErrorCodeByDefault, byte[]? reqProtoBytes);

/// <summary>Chooses the class of each request's operation, and sends what is asked twice in a frame only once.</summary>
public static class HTTPFactory
{
    /// <summary>The requests of this frame, by what they ask.</summary>
    private static readonly Dictionary<string, HTTPOperation> Sent = [];
    private static int _frame;

    static HTTPFactory() => World.Resetting += () =>
    {
        Local = null;
        Sent.Clear();
    };

    /// <summary>Asked first. The tutorial stands here while it plays the server's part.</summary>
    public static LocalResponder? Local { get; set; }

    public static HTTPOperation CreateOperation(
        string gameUrl, Form? wwwForm, float timeout, bool processErrorCodeByDefault, byte[]? reqProtoBytes = null) =>
        Local?.Invoke(gameUrl, wwwForm, timeout, processErrorCodeByDefault, reqProtoBytes)
        ?? Send(gameUrl, wwwForm, timeout, processErrorCodeByDefault, reqProtoBytes);

    // The server takes the same wish from the same moment for a repeat. So whoever else has it in this frame waits for the same answer.
    private static HTTPOperation Send(string gameUrl, Form? form, float timeout, bool processErrorCodeByDefault, byte[]? reqProtoBytes)
    {
        if (_frame != Time.Frame) Sent.Clear();
        _frame = Time.Frame;
        string wish = $"{gameUrl} {processErrorCodeByDefault} {form?.ToText()}";
        if (!Sent.TryGetValue(wish, out HTTPOperation? operation))
            Sent[wish] = operation = new HTTPOperation(gameUrl, form, timeout, processErrorCodeByDefault, reqProtoBytes);
        return operation;
    }
}
