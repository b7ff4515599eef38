using System.Text;

namespace Quorvel;

/// <summary>A request for the host to send, without cookies, cache or retry.</summary>
public sealed class HttpCall(HttpMethod method, string url)
{
    public HttpMethod Method => method;
    public string Url => url;
    public byte[]? Body { get; init; }
    public Dictionary<string, string> Headers { get; } = [];
    public TimeSpan Timeout { get; set; } = TimeSpan.FromMinutes(1);

    internal static HttpCall ToService(string path, byte[] body) => new(HttpMethod.Post, QuorvelContext.CGI_ROOT + path) { Body = body };

    /// <summary>Null when no answer came. As a task, so that a caller in the background reads the reply there.</summary>
    internal async Task<HttpReply?> Send() => await QuorvelRuntime.Host.Send(this);
}

public sealed record HttpReply(int Status, byte[] Body)
{
    public bool IsSuccess => Status is >= 200 and <= 299;

    public string Text => Encoding.UTF8.GetString(Body);

    /// <summary>Without the body, which may hold a session id.</summary>
    public override string ToString() => $"HTTP {Status}, {Body.Length} bytes";
}
