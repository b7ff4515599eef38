namespace Tidewarden.Engine;

/// <summary>What carries requests and sockets. It is called on the main thread; its tasks may end on any, and fail by throwing.</summary>
public interface IWebTransport
{
    /// <summary>False for a scripted one: nothing that it has not answered yet will come by waiting.</summary>
    bool TakesRealTime { get; }

    Task<WebAnswer> Send(WebRequest request, CancellationToken abort);

    Task<ISocketLink> Connect(string url, string? origin, CancellationToken abort);
}
