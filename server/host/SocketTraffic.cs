using System.Collections.Concurrent;
using Microsoft.AspNetCore.Http;

namespace Tidewarden.Server;

/// <summary>
/// Tells a client on the same stepped clock whether something is still on its way. Frames travel in real time, in which that clock
/// may run through minutes.
/// </summary>
internal sealed class SocketTraffic
{
    private readonly ConcurrentDictionary<string, SocketPeer> _newest = [];

    /// <summary>Only the game names its origin; a test's scripted clients beside it do not.</summary>
    public void Watch(HttpRequest request, SocketPeer peer)
    {
        if (request.Headers.Origin.Count > 0)
            _newest[$"ws://{request.Host}{request.Path}{request.QueryString}"] = peer;
    }

    /// <summary>Whether each end of the newest socket to this address has dealt with all that the other sent; null for an unknown one.</summary>
    public bool? IsQuiet(string url, int sentByClient, int receivedByClient) =>
        _newest.TryGetValue(url, out SocketPeer? peer) ? peer.IsQuiet(sentByClient, receivedByClient) : null;
}
