using System.Collections.Concurrent;

namespace Quorvel;

public enum HttpRequestStatus { CREATED, RUNNING, SUCCEED, FAILED }

/// <summary>The description of a request, kept under an id. It sends nothing: what the library sends is an <see cref="HttpCall"/>.</summary>
public sealed class HttpRequest
{
    private static readonly ConcurrentDictionary<string, HttpRequest> smRunningRequests = new();
    private static Action<HttpRequest>? smProcessor;

    private readonly Dictionary<string, string> _params = [];
    private readonly Dictionary<string, string> _headers = [];

    static HttpRequest()
    {
        QuorvelRuntime.Resetting += () =>
        {
            smRunningRequests.Clear();
            smProcessor = null;
        };
    }

    private HttpRequest(string requestID)
    {
        RequestID = requestID;
        WFLogger.GetLogger(this).WithExtraTag(requestID).Guard(() => smProcessor?.Invoke(this));
    }

    public string RequestID { get; }
    public IReadOnlyDictionary<string, string> Params => _params;
    public IReadOnlyDictionary<string, string> Headers => _headers;
    public byte[]? Body { get; private set; }
    public int TimeoutValue { get; private set; }
    public HttpRequestStatus Status { get; internal set; }
    public Action<HttpRequest>? OnSucceedHandler { get; private set; }
    public Action<HttpRequest>? OnFailedHandler { get; private set; }

    /// <summary>The request of that id, or a new one that the processor has seen.</summary>
    public static HttpRequest GetRequest(string requestID) => smRunningRequests.GetOrAdd(requestID, static id => new HttpRequest(id));

    public static void SetHttpRequestProcessor(Action<HttpRequest>? processor) => smProcessor = processor;

    public HttpRequest SetParameter(string key, string value) => Build(() => _params.Add(key, value));

    public HttpRequest SetHeader(string key, string value) => Build(() => _headers.Add(key, value));

    public HttpRequest SetBody(byte[] bytes) => Build(() => Body = bytes);

    public HttpRequest Timeout(int value) => Build(() => TimeoutValue = value);

    public HttpRequest OnSucceed(Action<HttpRequest> handler) => Build(() => OnSucceedHandler = handler);

    public HttpRequest OnFailed(Action<HttpRequest> handler) => Build(() => OnFailedHandler = handler);

    public void Execute() { }

    public void Abort() { }

    public void Destroy() { }

    private HttpRequest Build(Action change)
    {
        if (Status == HttpRequestStatus.CREATED) change();
        return this;
    }
}
