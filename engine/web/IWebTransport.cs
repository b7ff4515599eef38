using System.Net;

namespace Tidewarden.Engine;

/// <summary>What carries requests and sockets. It is called on the main thread; its tasks may end on any, and fail by throwing.</summary>
public interface IWebTransport
{
    /// <summary>False for a scripted one: nothing that it has not answered yet will come by waiting.</summary>
    bool TakesRealTime { get; }

    Task<WebAnswer> Send(WebRequest request, CancellationToken abort);

    Task<ISocketLink> Connect(string url, string? origin, CancellationToken abort);

    /// <summary>A TCP socket that is not connected yet. This and the next two are the system's, unless a transport has its own.</summary>
    PlainSocket OpenStream(IPEndPoint remote) => NetworkPlainSocket.Stream(remote);

    /// <summary>A bound UDP socket. It sends to the one peer, and hears anybody.</summary>
    /// <exception cref="System.Net.Sockets.SocketException">It cannot be made or bound.</exception>
    PlainSocket OpenDatagrams(IPEndPoint local, IPEndPoint remote) => NetworkPlainSocket.Datagrams(local, remote);

    /// <summary>The device's ports that somebody listens on, by TCP or UDP.</summary>
    IReadOnlySet<int> ListeningPorts() => NetworkPlainSocket.ListeningPorts();
}
